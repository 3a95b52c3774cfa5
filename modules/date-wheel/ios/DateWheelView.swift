import ExpoModulesCore

class DateWheelView: ExpoView {
  let wheel = UIDatePicker()
  let onDateChange = EventDispatcher()
  let onSpin = EventDispatcher()
  private var isWatched = false

  required init(appContext: AppContext? = nil) {
    super.init(appContext: appContext)
    wheel.preferredDatePickerStyle = .wheels
    wheel.addTarget(self, action: #selector(tellDate), for: .valueChanged)
    addSubview(wheel)
  }

  override func layoutSubviews() {
    super.layoutSubviews()
    wheel.frame = bounds
  }

  /** The system tells of a wheel only when it has come to rest, so from the first touch on we look whether one turns. */
  override func hitTest(_ point: CGPoint, with event: UIEvent?) -> UIView? {
    let touched = super.hitTest(point, with: event)
    if touched != nil && !isWatched {
      isWatched = true
      onSpin(["isSpinning": true])
      perform(#selector(tellRest), with: nil, afterDelay: 0.15)
    }
    return touched
  }

  @objc
  private func tellRest() {
    if isTurning(wheel) {
      perform(#selector(tellRest), with: nil, afterDelay: 0.15)
      return
    }
    isWatched = false
    onSpin(["isSpinning": false])
  }

  private func isTurning(_ view: UIView) -> Bool {
    if let column = view as? UIScrollView, column.isTracking || column.isDecelerating { return true }
    return view.subviews.contains { isTurning($0) }
  }

  @objc
  private func tellDate() {
    let shown = calendar().dateComponents([.year, .month, .day, .hour, .minute], from: wheel.date)
    onDateChange([
      "year": shown.year ?? 0,
      "month": shown.month ?? 0,
      "day": shown.day ?? 0,
      "hour": shown.hour ?? 0,
      "minute": shown.minute ?? 0,
    ])
  }
}

import ExpoModulesCore

private let modes: [String: UIDatePicker.Mode] = ["date": .date, "time": .time, "datetime": .dateAndTime]

private func toDate(_ milliseconds: Double) -> Date {
  return Date(timeIntervalSince1970: milliseconds / 1000)
}

/** The wheels on which iPhones choose days and times. */
public class DateWheelModule: Module {
  public func definition() -> ModuleDefinition {
    Name("DateWheel")

    View(DateWheelView.self) {
      Events("onDateChange", "onSpin")

      Prop("mode") { (view: DateWheelView, mode: String) in
        view.wheel.datePickerMode = modes[mode] ?? .date
      }

      Prop("locale") { (view: DateWheelView, locale: String) in
        view.wheel.locale = Locale(identifier: locale)
      }

      Prop("isDark") { (view: DateWheelView, isDark: Bool) in
        view.wheel.overrideUserInterfaceStyle = isDark ? .dark : .light
      }

      Prop("minuteInterval") { (view: DateWheelView, minutes: Int) in
        view.wheel.minuteInterval = minutes
      }

      Prop("min") { (view: DateWheelView, min: Double?) in
        view.wheel.minimumDate = min.map(toDate)
      }

      Prop("max") { (view: DateWheelView, max: Double?) in
        view.wheel.maximumDate = max.map(toDate)
      }

      // The app hands back what it was told, which must stop no wheel that still turns.
      Prop("date") { (view: DateWheelView, date: Double) in
        if view.wheel.date != toDate(date) { view.wheel.date = toDate(date) }
      }
    }
  }
}

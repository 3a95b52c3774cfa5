import ExpoModulesCore

private let modes: [String: UIDatePicker.Mode] = ["date": .date, "time": .time, "datetime": .dateAndTime]

/** The app counts years as most of the world does, whatever calendar the phone shows. */
func calendar() -> Calendar {
  return Calendar(identifier: .gregorian)
}

/** What a calendar and a clock on the wall show, which the script's engine and the system understand alike. */
struct Moment: Record {
  @Field var year: Int = 1970
  @Field var month: Int = 1
  @Field var day: Int = 1
  @Field var hour: Int = 0
  @Field var minute: Int = 0

  var date: Date {
    let parts = DateComponents(year: year, month: month, day: day, hour: hour, minute: minute)
    return calendar().date(from: parts) ?? Date()
  }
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

      Prop("min") { (view: DateWheelView, min: Moment?) in
        view.wheel.minimumDate = min?.date
      }

      Prop("max") { (view: DateWheelView, max: Moment?) in
        view.wheel.maximumDate = max?.date
      }

      // The app hands back what it was told, which must stop no wheel that still turns.
      Prop("date") { (view: DateWheelView, moment: Moment) in
        if view.wheel.date != moment.date { view.wheel.date = moment.date }
      }
    }
  }
}

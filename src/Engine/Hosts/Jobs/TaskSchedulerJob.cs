using System.Globalization;
using System.Text;
using System.Xml.Linq;

namespace Engine;

/// <summary>Creates a scheduled task of the user, for Windows. It is described in XML, because only such tasks can run
/// on battery.</summary>
internal static class TaskSchedulerJob
{
    private static readonly XNamespace Space = "http://schemas.microsoft.com/windows/2004/02/mit/task";

    public static SystemJob For(WeeklyStart start)
    {
        var file = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), start.Name + ".xml");
        // Any day in the past.
        var first = new DateTime(2020, 1, 1, start.Hour, 0, 0).ToString("s", CultureInfo.InvariantCulture);
        XElement task = new(
            Space + "Task", new XAttribute("version", "1.2"),
            Part("RegistrationInfo", Part("Description", start.Title)),
            Part("Triggers", Part(
                "CalendarTrigger", Part("StartBoundary", first), Part(
                    "ScheduleByWeek", Part("DaysOfWeek", [.. start.Days.Select(static day => Part($"{day}"))]),
                    Part("WeeksInterval", 1)))),
            Part("Principals", new XElement(
                Space + "Principal", new XAttribute("id", "Author"), Part("LogonType", "InteractiveToken"),
                Part("RunLevel", "LeastPrivilege"))),
            Part(
                "Settings", Part("DisallowStartIfOnBatteries", false), Part("StopIfGoingOnBatteries", false),
                Part("ExecutionTimeLimit", "PT5M")),
            new XElement(
                Space + "Actions", new XAttribute("Context", "Author"),
                Part("Exec", Part("Command", start.Program), Part("Arguments", start.Arguments))));
        return new(
            [(file, $"<?xml version=\"1.0\" encoding=\"UTF-16\"?>\n{task}")],
            [["schtasks", "/Create", "/F", "/TN", start.Name, "/XML", file]],
            [["schtasks", "/Delete", "/F", "/TN", start.Name]])
        {
            Encoding = Encoding.Unicode,
        };
    }

    private static XElement Part(string name, params object[] content) => new(Space + name, content);
}

/*
 * Turns a WeeklyStart into a SystemJob for the Windows task scheduler: one XML file, and the
 * schtasks commands that create the task from it and delete it by name. The task's name and the
 * file's name both come from the start's Name, so the commands and the file stay in step.
 */
using System.Globalization;
using System.Text;
using System.Xml.Linq;

namespace Engine;

/// <summary>Creates a scheduled task of the user, for Windows. It is described in XML, because only such tasks can run
/// on battery.</summary>
internal static class TaskSchedulerJob
{
    private static readonly XNamespace Namespace = "http://schemas.microsoft.com/windows/2004/02/mit/task";

    public static SystemJob Create(WeeklyStart start)
    {
        var file = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), start.Name + ".xml");
        // The first start can be on any day in the past.
        var first = new DateTime(2020, 1, 1, start.Hour, 0, 0).ToString("s", CultureInfo.InvariantCulture);
        // For hour 18 the boundary reads 2020-01-01T18:00:00, which sets the time of day, while
        // the elements named after the days, such as Monday, select when it runs.
        XElement task = new(
            Namespace + "Task", new XAttribute("version", "1.2"),
            Element("RegistrationInfo", Element("Description", start.Title)),
            Element("Triggers", Element(
                "CalendarTrigger", Element("StartBoundary", first), Element(
                    "ScheduleByWeek", Element("DaysOfWeek", [.. start.Days.Select(static day => Element($"{day}"))]),
                    Element("WeeksInterval", 1)))),
            Element("Principals", new XElement(
                Namespace + "Principal", new XAttribute("id", "Author"), Element("LogonType", "InteractiveToken"),
                Element("RunLevel", "LeastPrivilege"))),
            Element(
                "Settings", Element("DisallowStartIfOnBatteries", false), Element("StopIfGoingOnBatteries", false),
                Element("StartWhenAvailable", true), Element("ExecutionTimeLimit", "PT5M")),
            new XElement(
                Namespace + "Actions", new XAttribute("Context", "Author"),
                Element("Exec", Element("Command", start.Program), Element("Arguments", start.Arguments))));
        // ToString leaves out the XML declaration, so it is written by hand. It names UTF-16 and
        // must agree with the Encoding set below. /F keeps schtasks from asking before it replaces
        // or deletes a task.
        return new(
            [(file, $"<?xml version=\"1.0\" encoding=\"UTF-16\"?>\n{task}")],
            [["schtasks", "/Create", "/F", "/TN", start.Name, "/XML", file]],
            [["schtasks", "/Delete", "/F", "/TN", start.Name]])
        {
            Encoding = Encoding.Unicode,
        };
    }

    /// <summary>
    /// Puts the element in the task namespace; a plain name would be written with an empty xmlns.
    /// XElement formats the values itself, so false becomes "false" in lower case.
    /// </summary>
    private static XElement Element(string name, params object[] content) => new(Namespace + name, content);
}

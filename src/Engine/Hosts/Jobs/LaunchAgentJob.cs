/*
 * Turns a WeeklyStart into a SystemJob: a property list in the user's LaunchAgents folder, and the
 * launchctl commands that load and unload it.
 */
using System.Xml.Linq;

namespace Engine;

/// <summary>Creates a launch agent of the user, for macOS.</summary>
internal static class LaunchAgentJob
{
    public static SystemJob Create(WeeklyStart start)
    {
        var file = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), "Library", "LaunchAgents",
            start.Name + ".plist");
        // Arguments are split at each space, so "a b" becomes two strings and quotes don't group.
        // Each day gets its own dictionary, with Sunday as 0, at minute 0 of the hour.
        XElement agent = new(
            "plist", new XAttribute("version", "1.0"), Dictionary(
                ("Label", Text(start.Name)),
                ("ProgramArguments", new(
                    "array", Text(start.Program), start.Arguments.Split(' ').Select(Text))),
                ("StartCalendarInterval", new("array", start.Days.Select(day => Dictionary(
                    ("Weekday", Number((int)day)), ("Hour", Number(start.Hour)), ("Minute", Number(0))))))));
        return new(
            [(file, $"<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n{agent}\n")],
            [["launchctl", "load", "-w", file]], [["launchctl", "unload", file]]);
    }

    /// <summary>
    /// XElement flattens the nested arrays, so key and value become alternating siblings, as a
    /// property list requires.
    /// </summary>
    private static XElement Dictionary(params (string Key, XElement Value)[] entries) =>
        new("dict", entries.Select(static entry => new[] { new XElement("key", entry.Key), entry.Value }));

    private static XElement Text(string text) => new("string", text);

    private static XElement Number(int number) => new("integer", number);
}

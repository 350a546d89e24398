using Figures;

// Prints what is measured in the running program: the main figures, or one kind. Goals stand beside each kind.
// Figures [KIND [what it takes]]
(string Name, string Tells, Func<string[], Task> Print)[] kinds =
[
    Kind("start", "how soon the program is there, in a window", StartFigures.Print),
    ("rest", "what the program costs while nobody does anything, in a window", RestFigures.Print),
    Kind("openings", "the slowest frame while a page opens for the first time", OpeningsFigures.Print),
    Kind("pages", "frames while pages change, scroll and rest", PagesFigures.Print),
    Kind("moments", "frames while a learner watches something move", MomentsFigures.Print),
    Kind("hands", "frames while a learner's hands are at work", HandsFigures.Print),
    Kind("songs", "typing and scrolling in a large catalogue", SongsFigures.Print),
    Kind("walk", "a learner who does whatever comes to mind, until something is wrong", WalkFigures.Print),
    Kind("lives", "learners who take turns at two computers, until somebody loses something", LivesFigures.Print),
    Kind("marks", "how late a chord's mark comes after its beat", MarksFigures.Print),
    Kind("frames", "what the engine needs for many kinds of pictures", FramesFigures.Print),
    Kind("sound", "opening and seeking songs, and mixing", SoundFigures.Print),
    Kind("ears", "how well chords and notes are heard, and what it costs", EarsFigures.Print),
    Kind("tuner", "how well strings are heard, and what it costs", TunerFigures.Print),
    ("devices", "how soon two programs on one cloud hear each other", DevicesFigures.Print),
    ("server", "a server's answers to thousands of devices", ServerFigures.Print),
    ("listeners", "a node that all of a server's devices listen to", ListenersFigures.Print),
    ("crowd", "what the learners of one server wait for", CrowdFigures.Print),
    ("years", "what a learner's years cost them", YearsFigures.Print),
    ("login", "how soon five years of progress are on a new computer", LoginFigures.Print),
    Kind("workflows", "what published workflows cost", WorkflowFigures.Print),
];
if (args is [])
{
    // What everybody notices, in a minute or two.
    await Print("start");
    await Print("moments", "412", "892", "1");
    await Print("sound");
    await Print("tuner", "cost");
}
else if (kinds.FirstOrDefault(kind => kind.Name == args[0]) is { Print: { } print })
{
    await print(args[1..]);
}
else
{
    Console.WriteLine("Figures           the main ones");
    foreach (var (name, tells, _) in kinds)
        Console.WriteLine($"Figures {name,-10}{tells}");
    return args[0] == "--help" ? 0 : 1;
}

return 0;

Task Print(string name, params string[] rest)
{
    var (_, tells, print) = kinds.First(kind => kind.Name == name);
    Console.WriteLine($"\n# {name}: {tells}");
    return print(rest);
}

static (string, string, Func<string[], Task>) Kind(string name, string tells, Action<string[]> print)
{
    return (name, tells, Run);

    Task Run(string[] rest)
    {
        print(rest);
        return Task.CompletedTask;
    }
}

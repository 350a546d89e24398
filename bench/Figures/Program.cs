using Figures;

// Measures the running program: the main figures, or one kind. Each kind documents its goals.
// Figures [KIND [ARGUMENTS]]
(string Name, string Description, Func<string[], Task> Print)[] kinds =
[
    Kind("start", "the program's start, in a window", StartFigures.Print),
    ("rest", "processor use of idle pages, in a window", IdleFigures.Print),
    Kind("openings", "the slowest frame while a page opens for the first time", FirstOpeningFigures.Print),
    Kind("pages", "frames while pages open, scroll and are idle", PagesFigures.Print),
    Kind("moments", "frames during animations and playback", AnimationFigures.Print),
    Kind("hands", "frames during gestures and other input", InteractionFigures.Print),
    Kind("songs", "typing and scrolling in a large catalogue", SongSearchFigures.Print),
    Kind("walk", "random input, until a rule is broken", RandomLearnerFigures.Print),
    Kind("lives", "learners on two computers, until progress is lost", TwoComputersFigures.Print),
    Kind("marks", "the delay between a beat and its chord marker", ChordMarkFigures.Print),
    Kind("frames", "the engine's time for many kinds of graphics", FramesFigures.Print),
    Kind("sound", "opening and seeking songs, and mixing", SoundFigures.Print),
    Kind("ears", "detection of chords and notes, and its cost", PitchAndChordFigures.Print),
    Kind("tuner", "the tuner's accuracy and its cost", TunerFigures.Print),
    ("devices", "notifications between two programs on one cloud", DevicesFigures.Print),
    ("server", "a server's response times with thousands of devices", ServerFigures.Print),
    ("listeners", "a node with listeners on all devices", ListenersFigures.Print),
    ("crowd", "response times while learners synchronize years of progress", LargeProfileFigures.Print),
    ("years", "the cost of five years of progress", LongTermFigures.Print),
    ("login", "loading five years of progress on a new computer", LoginFigures.Print),
    Kind("workflows", "the cost of published workflows", WorkflowFigures.Print),
];
if (args is [])
{
    // The main figures, in a minute or two.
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
    foreach (var (name, description, _) in kinds)
        Console.WriteLine($"Figures {name,-10}{description}");
    return args[0] == "--help" ? 0 : 1;
}

return 0;

Task Print(string name, params string[] rest)
{
    var (_, description, print) = kinds.First(kind => kind.Name == name);
    Console.WriteLine($"\n# {name}: {description}");
    return print(rest);
}

static (string, string, Func<string[], Task>) Kind(string name, string description, Action<string[]> print)
{
    return (name, description, Run);

    Task Run(string[] rest)
    {
        print(rest);
        return Task.CompletedTask;
    }
}

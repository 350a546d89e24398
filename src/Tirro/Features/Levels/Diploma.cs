using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The diploma for a unit of the path: which modules it needs, which skills the learner ticks, and its
/// colours.</summary>
public sealed record Diploma(string Name, string Id)
{
    /// <summary>The value of <see cref="BeginAt"/> for a diploma that the profile doesn't list.</summary>
    public const int Unlisted = 99;

    /// <summary>The name of the unit in the theme, which is part of the names of its colours and gradients.</summary>
    public string UnitId => Id;

    /// <summary>The number of the unit's first module, or <see cref="Unlisted"/>.</summary>
    public required int BeginAt { get; init; }

    /// <summary>The number of the unit's last module.</summary>
    public required int UnlockedAt { get; init; }

    /// <summary>The unit's number on its path.</summary>
    public required int Index { get; init; }

    public TuningType LearningPathType { get; init; }

    public string Icon { get; init; } = "medal";

    public string TipText { get; init; } =
        "Not sure about one? Go back to its lesson any time. Your diploma waits.";

    public ConfettiConfig ConfettiConfig { get; init; } = new();

    /// <summary>The skills that the learner ticks before claiming the diploma.</summary>
    public IReadOnlyList<string> Checkboxes { get; init; } = [];

    public string ForegroundGradientKey => "diploma-" + Id;

    public string BackgroundGradientKey => $"diploma-{Id}-back";

    public string AccentColorKey => "accent-" + Id;

    public static IReadOnlyList<Diploma> All { get; } =
    [
        new("Basics", "basics")
        {
            BeginAt = 1, UnlockedAt = 3, Index = 1, ConfettiConfig = new(ConfettiColor.Reds),
            Checkboxes =
            [
                "I can tune my ukulele", "I can play C and Am", "I can change chords on the beat",
                "I can play a whole song",
            ],
        },
        new("Core skills", "coreskills")
        {
            BeginAt = 4, UnlockedAt = 8, Index = 2, ConfettiConfig = new(ConfettiColor.Cyans),
            Checkboxes =
            [
                "I can strum down and up", "I can change chords without stopping",
                "I can play a song with four chords", "I can play major and minor chords",
            ],
        },
        new("Strum mastery", "strummastery")
        {
            BeginAt = 9, UnlockedAt = 13, Index = 3, ConfettiConfig = new(ConfettiColor.Yellows),
            Checkboxes =
            [
                "I can play the island strum", "I can chuck on two and four", "I can play a waltz",
                "I can play loud and soft",
            ],
        },
        new("Freestyle", "freestyle")
        {
            BeginAt = 14, UnlockedAt = 19, Index = 4, ConfettiConfig = new(ConfettiColor.Mixed),
            Checkboxes =
            [
                "I can pick the strings one by one", "I can play a barre chord", "I can begin and end a song",
                "I have played for somebody",
            ],
        },
        new("Baritone", "baritone")
        {
            BeginAt = 1, UnlockedAt = 3, Index = 1, LearningPathType = TuningType.Baritone,
            ConfettiConfig = new(ConfettiColor.Mixed),
            Checkboxes =
            [
                "I can tune D, G, B and E", "I can play G, C, D and Am", "I can strum down and up",
                "I can play a whole song",
            ],
        },
    ];
}

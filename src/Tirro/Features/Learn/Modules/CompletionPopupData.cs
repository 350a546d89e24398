using System.Globalization;

namespace Tirro.Learn;

/// <summary>The content of the popup for a completed module. The module's page defines it.</summary>
public sealed record CompletionPopupData
{
    internal const string DefaultIcon = "star";

    /// <summary>Icons that a page can name by their number, from 1.</summary>
    private static readonly string[] Icons =
    [
        "ukulele", "chord-grid", "heart", "strumming-hand", "loop", "songs", "volume", "star", "target", "metronome",
        "sparkle", "forward",
    ];

    public string Title { get; init; } = "";

    public string Body { get; init; } = "";

    public string ContinueText { get; init; } = "";

    public string ContinueLink { get; init; } = "";

    public string TertiaryText { get; init; } = "";

    public string TertiaryLink { get; init; } = "";

    public string Footer { get; init; } = "";

    /// <summary>The unit whose colours and progress the popup shows, by the id of its diploma.</summary>
    public string DiplomaId { get; init; } = "";

    /// <summary>Whether there is a button that opens <see cref="TertiaryLink"/>.</summary>
    public bool UsePlayLink { get; init; }

    /// <summary>The icon in the popup's medal.</summary>
    public string ImageId { get; init; } = DefaultIcon;

    /// <summary>Whether there is a button that leads to today's practice.</summary>
    public bool UsePracticeSessionsButton { get; init; }

    /// <summary>The skills that the learner has gained.</summary>
    public IReadOnlyList<string> Bullets { get; init; } = [];

    public int ModuleNumber { get; init; }

    public static CompletionPopupData ParsePopupData(JsonNode json) => new()
    {
        Title = json["title"].AsText, Body = json["body"].AsText, ContinueText = json["button_text"].AsText,
        ContinueLink = json["continue_link"].AsText, TertiaryText = json["tertiary_text"].AsText,
        TertiaryLink = json["tertiary_link"].AsText, Footer = json["footer"].AsText,
        DiplomaId = json["diploma_id"].AsText, UsePlayLink = json["use_play_link"].AsBool,
        ImageId = IconOf(json["image_id"]),
        UsePracticeSessionsButton = json["use_daily_practice_button"].AsBool,
        Bullets = [.. json["bullets"].Items.Select(static bullet => bullet.AsText)],
        ModuleNumber = json["module_number"].AsInt,
    };

    private static string IconOf(JsonNode id) =>
        int.TryParse(id.AsText, CultureInfo.InvariantCulture, out var number)
            ? Icons.ElementAtOrDefault(number - 1) ?? DefaultIcon
            : id.AsText is { Length: > 0 } icon ? icon : DefaultIcon;
}

namespace Tirro.Shell;

/// <summary>What any item of a page may have. Each kind of card adds its own members, in a record beside its renderer,
/// and is listed among the templates of its pages.</summary>
internal abstract record CardItem
{
    /// <summary>The kind of card that shows the item.</summary>
    public string Type { get; init; } = "";

    /// <summary>Identifies the item when the page is rendered again, so that its card is updated and not
    /// replaced.</summary>
    public string Id { get; init; } = "";

    /// <summary>The card's height in logical pixels, if it isn't the usual one.</summary>
    public float Height { get; init; }

    /// <summary>On a wide page, neighbours in different sections stand side by side.</summary>
    public string Section { get; init; } = "";

    /// <summary>The code of the only country in which the item is shown.</summary>
    public string Locale { get; init; } = "";

    /// <summary>The first version of the application that shows the item.</summary>
    public string Version { get; init; } = "";

    /// <summary>The first version of the application that doesn't show the item any more.</summary>
    public string VersionUntil { get; init; } = "";

    /// <summary>The learners to whom the item is shown; null for all.</summary>
    public ShownFor? ShownFor { get; init; }
}

/// <summary>Chooses learners by an answer that they gave when the application was first started.</summary>
/// <param name="Key">The question.</param>
/// <param name="Except">Whether all other learners are meant.</param>
[GenerateJson]
internal sealed partial record ShownFor(string Key = "", bool Except = false)
{
    /// <summary>The answers, of which one is enough.</summary>
    public IReadOnlyList<string> Values { get; init; } = [];
}

namespace Tirro.Shell;

/// <summary>What a feature adds to the application: pages, URLs, components, services. Each feature declares its own in
/// one file of its folder, and <see cref="Features"/> lists them.</summary>
public sealed record Feature
{
    public IReadOnlyList<PageEntry> Pages { get; init; } = [];

    /// <summary>URLs that open no page.</summary>
    public IReadOnlyList<RouteEntry> Routes { get; init; } = [];

    /// <summary>Registers the components that the feature's XML templates create by name.</summary>
    public Action? RegisterComponents { get; init; }

    /// <summary>Registers the recipes of the feature's services. A service is made when it is first
    /// requested.</summary>
    public Action? RegisterServices { get; init; }

    /// <summary>Builds objects that exist beside the pages for as long as the application runs. One that shows
    /// something has its own canvas, whose order says what it covers.</summary>
    public IReadOnlyList<Func<SceneObject>> PersistentObjects { get; init; } = [];

    /// <summary>A feature that is a single page.</summary>
    public static implicit operator Feature(PageEntry page) => new() { Pages = [page] };
}

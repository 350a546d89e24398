namespace Tirro.Shell;

/// <summary>What the folder of a feature brings into the application. It says so in one file of its own;
/// <see cref="Features"/> only lists them.</summary>
public sealed record Feature
{
    public IReadOnlyList<PageEntry> Pages { get; init; } = [];

    /// <summary>Addresses that do something else than to open a page.</summary>
    public IReadOnlyList<RouteEntry> Routes { get; init; } = [];

    /// <summary>Adds the components that its templates name.</summary>
    public Action? NameComponents { get; init; }

    /// <summary>Tells the service manager how its services are made. None is made before somebody asks for
    /// it.</summary>
    public Action? AddServices { get; init; }

    /// <summary>Each makes an object that is there beside the pages for as long as the application runs. One that shows
    /// something has a canvas of its own, whose order says what it lies above.</summary>
    public IReadOnlyList<Func<SceneObject>> Lasting { get; init; } = [];

    /// <summary>Many a feature is one page.</summary>
    public static implicit operator Feature(PageEntry page) => new() { Pages = [page] };
}

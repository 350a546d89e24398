namespace Tirro.Shell;

/// What the folder of a feature brings into the application. It says so in one file of its own; <see cref="Features"/>
/// only lists them.
public sealed record Feature
{
    public IReadOnlyList<PageEntry> Pages { get; init; } = [];

    /// Addresses that do something else than to open a page.
    public IReadOnlyList<RouteEntry> Routes { get; init; } = [];

    /// Adds the components that its templates name.
    public Action? NameComponents { get; init; }

    /// Tells the service manager how its services are made. None is made before somebody asks for it.
    public Action? AddServices { get; init; }

    /// Each makes an object that is there beside the pages for as long as the application runs. One that shows
    /// something has a canvas of its own, whose order says what it lies above.
    public IReadOnlyList<Func<SceneObject>> Lasting { get; init; } = [];

    /// Many a feature is one page.
    public static implicit operator Feature(PageEntry page) => new() { Pages = [page] };
}

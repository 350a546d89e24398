namespace Tirro.Shell;

/// What the folder of a feature brings into the application. It says so in one file; the program only lists the
/// folders.
public sealed record Feature
{
    public IReadOnlyList<PageEntry> Pages { get; init; } = [];

    /// Addresses that do something else than to open a page.
    public IReadOnlyList<RouteEntry> Routes { get; init; } = [];

    /// Adds the components that its templates name.
    public Action? NameComponents { get; init; }

    /// Many a feature is one page.
    public static implicit operator Feature(PageEntry page) => new() { Pages = [page] };
}

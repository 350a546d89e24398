using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>The header of a module's page: the back button, the title and the progress.</summary>
internal sealed class ModuleHeader
{
    public const float Height = 64;

    private readonly TextLabel _title =
        Parts.Label("", "Title 1", align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle);
    private readonly TextLabel _completedLessons =
        Parts.Label("", "Body 1", align: HorizontalAlignment.Right, vertical: VerticalAlignment.Middle);
    private readonly Breadcrumbs _breadcrumbs;

    public ModuleHeader()
    {
        // Only one of the two is shown: up to the path, or back on pages without a level above them.
        var up = BuildBackButton("Up", () => _breadcrumbs?.NavigateDown());
        var back = BuildBackButton("Back", RouterSingleton.GoBack);
        _breadcrumbs = new() { UpButton = up, BackButton = back, DontShowOnBreadcrumbsLinkBlacklist = [] };
        Object = new("Module", active: false)
        {
            Anchored.Top(Height), new MatchListWidth(),
            new SceneObject("Title") { Anchored.Inside(60, 0, 60, 0), _title },
            new SceneObject("Done") { Anchored.Right(PageFrame.Margin, 60, Height), _completedLessons },
            _breadcrumbs, up, back,
        };

        static SceneObject BuildBackButton(string name, Action clicked) => new(name)
        {
            Anchored.Left(8, Buttons.IconSize, Buttons.IconSize),
            Buttons.Back(clicked, RectNode.Fill()),
        };
    }

    public SceneObject Object { get; }

    /// <summary>Shows an empty header while the page is loading.</summary>
    public void ShowLoading(string url)
    {
        Show("", "");
        _breadcrumbs.SetFromUrl(url);
    }

    public void Show(string title, string done)
    {
        _title.Text = title;
        _completedLessons.Text = done;
    }
}

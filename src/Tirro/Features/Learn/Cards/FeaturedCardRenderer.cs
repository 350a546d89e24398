using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="Header">The words above the title; null for the learner's progress.</param>
/// <param name="Lessons">The number of the module's lessons, if it isn't on the path.</param>
/// <param name="RunAnimations">Whether the medal of a completed module drops onto the card.</param>
/// <param name="Selected">Whether the card is emphasised.</param>
[GenerateJson("featured")]
internal sealed partial record FeaturedItem(
    string Title = "", string Subtitle = "", string? Header = null, string Icon = "", string? Image = null,
    string Unit = "", string Link = "", bool External = false, SongCategory? Category = null, string Module = "",
    int ModuleNumber = 0, string LearnPath = "", int? Lessons = null, bool RunAnimations = false,
    bool Selected = false) : PathItem;

/// <summary>A large card for a module or a collection of songs, with the learner's progress or the number of
/// songs.</summary>
public sealed class FeaturedCardRenderer : PathCardRenderer
{
    public const float Height = 128;

    private const float TileSize = 96;
    private const string LearnPagePrefix = "learn/";

    private string _link = "";
    private bool _isExternal;
    private SceneObject? _badge;

    private FeaturedCardRenderer() : base(40) { }

    public static SceneObject Build() => new FeaturedCardRenderer().Build("Featured card", Height);

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        FeaturedItem item = new(json);
        (var hasNewLink, _link, _isExternal) = (_link != item.Link, item.Link, item.External);
        var module = item.Module;
        var lessons = item.Lessons ?? ActivityDataManager.Instance?.GetCollectionLength(module) ?? 0;
        var visits = Visits.Value;
        var isDone = lessons > 0 && module.Length > 0 && visits.HasModuleCompleted(module, lessons);
        if (hasNewLink)
            UpdateNewBadge(_link, context);
        // A completed module has no badge for new content.
        _badge?.Active = !isDone;
        ApplyOffset(item, context);
        var label = Parts.Label("", "Overline", "accent-" + item.Unit);
        SetContent(
            PathCardPicture.Build(Anchored.Left(16, TileSize, TileSize), item.Icon, "surface-" + item.Unit,
                "accent-" + item.Unit, "border-" + item.Unit).WithPicture(item.Image, context, this),
            new SceneObject("Words")
            {
                Anchored.Inside(TileSize + 32, 8, 16, 8),
                new VerticalGroup { Spacing = 3, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Label") { label },
                new SceneObject("Title") { Parts.Label(item.Title, "Title 1") },
                new SceneObject("Subtitle") { Parts.Label(item.Subtitle, "Caption 1") },
            });
        if (item.Category is not null)
            SongCount.Show(item.Category, label);
        else if (item.Header is not null)
            label.Text = item.Header.ToUpperInvariant();
        else if (!isDone && lessons > 0 && module.Length > 0)
            label.Text = $"{Math.Min(lessons, visits.GetCompletedLessonsCountForCollection(module))}/{lessons} LESSONS";
        label.Object.Active = label.Text.Length > 0 || item.Category is not null;
        var isNew = isDone && item.RunAnimations;
        LearnAnimation(isDone, isNew, item.Selected);
        if (isNew)
            MarkAnimationShown();
    }

    public override void Select() => this.OpenLink(_link, _isExternal);

    /// <summary>Adds the badge for new content, if the link leads to a page of lessons. Visits to other pages aren't
    /// recorded.</summary>
    private void UpdateNewBadge(string link, IContentRenderingContext context)
    {
        _badge?.Destroy();
        _badge = null;
        if (link.StartsWith(LearnPagePrefix) && Url.Parse(link).Path is { Length: > 0 } page)
        {
            Object.Add(_badge = NewContentBadge.Build(
                Anchored.TopRight(-5, -5, NewDot.Size, NewDot.Size), context.Assets, page));
        }
    }
}

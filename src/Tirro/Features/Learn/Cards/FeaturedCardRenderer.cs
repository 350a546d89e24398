using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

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

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        (var hasNewLink, _link, _isExternal) = (_link != link, link, item["external"].AsBool);
        var module = item["module"].AsText;
        var lessons = item.Has("lessons") ? item["lessons"].AsInt
            : ActivityDataManager.Instance?.GetCollectionLength(module) ?? 0;
        var visits = Visits.Value;
        var isDone = lessons > 0 && module.Length > 0 && visits.HasModuleCompleted(module, lessons);
        if (hasNewLink)
            UpdateNewBadge(link, context);
        // A completed module has no badge for new content.
        _badge?.Active = !isDone;
        ApplyOffset(item, context);
        var label = Parts.Label("", "Overline", "accent-" + item["unit"].AsText);
        var unit = item["unit"].AsText;
        SetContent(
            PathCardPicture.Build(Anchored.Left(16, TileSize, TileSize), item["icon"].AsText, "surface-" + unit,
                "accent-" + unit,
                "border-" + unit).WithPicture(item, context, this),
            new SceneObject("Words")
            {
                Anchored.Inside(TileSize + 32, 8, 16, 8),
                new VerticalGroup { Spacing = 3, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Label") { label },
                new SceneObject("Title") { Parts.Label(item["title"].AsText, "Title 1") },
                new SceneObject("Subtitle") { Parts.Label(item["subtitle"].AsText, "Caption 1") },
            });
        if (item.Has("category"))
            SongCount.Show(item["category"], label);
        else if (item.Has("header"))
            label.Text = item["header"].AsText.ToUpperInvariant();
        else if (!isDone && lessons > 0 && module.Length > 0)
            label.Text = $"{Math.Min(lessons, visits.GetCompletedLessonsCountForCollection(module))}/{lessons} LESSONS";
        label.Object.Active = label.Text.Length > 0 || item.Has("category");
        var isNew = isDone && item["run_animations"].AsBool;
        LearnAnimation(isDone, isNew, item.Has("selected"));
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

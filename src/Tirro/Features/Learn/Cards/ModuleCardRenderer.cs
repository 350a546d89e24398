using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>The card of a module, with the learner's progress.</summary>
public sealed class ModuleCardRenderer : PathCardRenderer
{
    public const float Height = 130;

    /// <summary>The height in the rows of a wide page.</summary>
    public const float WideHeight = 146;

    private static readonly Sizes DefaultSizes = new(34, 72, 96);
    private static readonly Sizes WideSizes = new(36, 84, 114);

    private const float MedalWidth = 44;

    private string _link = "";
    private string _skipName = "";
    private int _moduleNumber = -1;
    private bool _isLocked;
    private bool _isExternal;

    private ModuleCardRenderer() : base(44) { }

    public static SceneObject Build() => new ModuleCardRenderer().Build("LearnCard_Module", Height);

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var module = item["module"].AsText;
        var path = item["learn_path"].AsText;
        _link = item["link"].AsText;
        _skipName = item["skip_name"].AsText;
        _isExternal = item["external"].AsBool;
        var number = item.Has("display_number") ? item["display_number"] : item["module_number"];
        _moduleNumber = number.Exists ? number.AsInt : -1;
        var lessons = ActivityDataManager.Instance?.GetCollectionLength(module) is { } length and > 0
            ? length : item["lessons"].AsInt;
        var visits = Visits.Value;
        var done = Math.Min(lessons, visits.GetCompletedLessonsCountForCollection(module));
        var isDone = lessons > 0 && module.Length > 0 && visits.HasModuleCompleted(module, lessons);
        // A completed one may have been taken as a course.
        _isLocked = !isDone && IsLocked(item, visits);
        ApplyOffset(item, context, overhang: Overhang);
        FillCard(item, context, done, module.Length > 0 ? lessons : 0);
        ShowSoftLockAnimation(_link, _isLocked);
        // The medal of a completed module drops each time its card is rendered.
        LearnAnimation(
            isDone, isNew: isDone,
            !isDone && Math.Max(1, visits.GetSelectedModuleForCollection(path)) == _moduleNumber);
        if (isDone)
            MarkAnimationShown();
    }

    public override void Select()
    {
        if (_isLocked)
            SkipToModulePopup.Open(_moduleNumber, _link, _skipName);
        else
            this.OpenLink(_link, _isExternal);
    }

    /// <summary>Whether the module before this one must be completed first. A module that was visited stays
    /// open.</summary>
    private static bool IsLocked(JsonNode item, ContentVisitData visits) =>
        item["soft_lock"].AsBool && item.Has("previous_module") && item.Has("previous_module_lessons")
        && visits.GetContentVisitState(item["link"].AsText) < ContentState.Visited
        && !visits.HasModuleCompleted(item["previous_module"].AsText, item["previous_module_lessons"].AsInt);

    /// <summary>The sizes of the card's parts, which are larger on a wide page.</summary>
    private readonly record struct Sizes(float HeaderHeight, float PictureSize, float TextLeft);

    private Sizes CurrentSizes => Rect.Height > Height ? WideSizes : DefaultSizes;

    private void FillCard(JsonNode item, IContentRenderingContext context, int done, int lessons)
    {
        var unit = item["unit"].AsText;
        var accent = _isLocked ? "learn_module_locked" : unit.Length > 0 ? "accent-" + unit : "light_red";
        var sizes = CurrentSizes;
        var tile = Anchored.TopLeft(12, sizes.HeaderHeight + 12, sizes.PictureSize, sizes.PictureSize);
        SetContent([
            new SceneObject("Header")
            {
                Anchored.Top(sizes.HeaderHeight),
                new RoundedImage { Radius = new(Cards.Radius, Cards.Radius, 0, 0), Colour = Theme.Colour(accent) },
                Parts.Text(
                    _moduleNumber < 0 ? "" : $"MODULE {_moduleNumber}", "Overline", Anchored.Inside(14, 0, 80, 0),
                    "white/default", vertical: VerticalAlignment.Middle),
                BuildCompletionMark(item, done, lessons),
            },
            (_isLocked ? PathCardPicture.BuildLocked(tile, item["icon"].AsText)
                : PathCardPicture.Build(tile, item["icon"].AsText, "surface-" + unit, accent, "border-" + unit))
                .WithPicture(item, context, this),
            new SceneObject("Words")
            {
                Anchored.Inside(sizes.TextLeft, sizes.HeaderHeight, 12, 0),
                new VerticalGroup { Spacing = 9, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject(item["title"].AsText)
                {
                    Parts.Label(item["title"].AsText, "Title 2", _isLocked ? "text-secondary" : null),
                },
            }.With(BuildFooter(done, lessons, accent)),
        ]);
    }

    /// <summary>Builds the number of completed lessons, or of songs.</summary>
    private SceneObject BuildCompletionMark(JsonNode item, int done, int lessons)
    {
        var text = Parts.Label(lessons > 0 ? $"{done}/{lessons}" : "", "Overline", "white/default",
            HorizontalAlignment.Right, VerticalAlignment.Middle);
        if (item.Has("category"))
        {
            text.Text = "";
            SongCount.Show(item["category"], text);
        }

        return new SceneObject("Completion")
        {
            Anchored.Right(done == lessons && !_isLocked ? MedalWidth : 14, 160, CurrentSizes.HeaderHeight),
            new HorizontalGroup { Spacing = 8, Alignment = new(1, 0.5f) },
        }.With(_isLocked
            ? [Parts.Icon("lock", new(), "white/default").With(new LayoutElement { Preferred = new(16) })] : [])
            .With(new SceneObject("Count") { text });
    }

    /// <summary>Builds the progress bar, or for a locked module to which many will want to skip the words "Skip
    /// to here".</summary>
    private IEnumerable<SceneObject> BuildFooter(int done, int lessons, string accent)
    {
        if (_isLocked && (_skipName.Length > 0 || Progression.IsPlaceUnknown()))
            yield return new("Skip to here") { Parts.Label("Skip to here", "Button 2", "text-link") };
        else if (lessons > 0)
            yield return Progress.Bar(Anchored.Top(Progress.Height), 100f * done / lessons, accent);
    }
}

using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="Lessons">The number of lessons, if the module isn't on the path.</param>
/// <param name="SkipName">What the modules before this one teach, for learners who want to skip them.</param>
/// <param name="SoftLock">Whether the module is locked until the previous one is completed.</param>
[GenerateJson("learn_module")]
internal sealed partial record ModuleItem(
    string Module = "", string LearnPath = "", int? ModuleNumber = null, int? DisplayNumber = null, string Title = "",
    string Icon = "", string? Image = null, string Unit = "", int Lessons = 0, SongCategory? Category = null,
    string Link = "", bool External = false, string SkipName = "", bool SoftLock = false,
    string? PreviousModule = null, int? PreviousModuleLessons = null) : PathItem;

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

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        ModuleItem item = new(json);
        var module = item.Module;
        _link = item.Link;
        _skipName = item.SkipName;
        _isExternal = item.External;
        _moduleNumber = item.DisplayNumber ?? item.ModuleNumber ?? -1;
        var lessons = ActivityDataManager.Instance?.GetCollectionLength(module) is { } length and > 0
            ? length : item.Lessons;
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
            !isDone && Math.Max(1, visits.GetSelectedModuleForCollection(item.LearnPath)) == _moduleNumber);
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
    private static bool IsLocked(ModuleItem item, ContentVisitData visits) =>
        item is { SoftLock: true, PreviousModule: { } previous, PreviousModuleLessons: { } previousLessons }
        && visits.GetContentVisitState(item.Link) < ContentState.Visited
        && !visits.HasModuleCompleted(previous, previousLessons);

    /// <summary>The sizes of the card's parts, which are larger on a wide page.</summary>
    private readonly record struct Sizes(float HeaderHeight, float PictureSize, float TextLeft);

    private Sizes CurrentSizes => Rect.Height > Height ? WideSizes : DefaultSizes;

    private void FillCard(ModuleItem item, IContentRenderingContext context, int done, int lessons)
    {
        var unit = item.Unit;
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
            (_isLocked ? PathCardPicture.BuildLocked(tile, item.Icon)
                : PathCardPicture.Build(tile, item.Icon, "surface-" + unit, accent, "border-" + unit))
                .WithPicture(item.Image, context, this),
            new SceneObject("Words")
            {
                Anchored.Inside(sizes.TextLeft, sizes.HeaderHeight, 12, 0),
                new VerticalGroup { Spacing = 9, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject(item.Title)
                {
                    Parts.Label(item.Title, "Title 2", _isLocked ? "text-secondary" : null),
                },
            }.With(BuildFooter(done, lessons, accent)),
        ]);
    }

    /// <summary>Builds the number of completed lessons, or of songs.</summary>
    private SceneObject BuildCompletionMark(ModuleItem item, int done, int lessons)
    {
        var text = Parts.Label(lessons > 0 ? $"{done}/{lessons}" : "", "Overline", "white/default",
            HorizontalAlignment.Right, VerticalAlignment.Middle);
        if (item.Category is not null)
        {
            text.Text = "";
            SongCount.Show(item.Category, text);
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

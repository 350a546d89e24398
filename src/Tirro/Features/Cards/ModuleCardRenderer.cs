/*
 * Draws a module's card from its item and the learner's visits, and opens the module when
 * selected. Render works out the number, the progress and the lock first, as Draw and Select rely
 * on those fields. When the module is completed, it also moves the path's selected module on
 * through GoOn, so rendering can change the stored visits.
 */
using Tirro.Browser;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

/// A module on the path: what it is about, and how many of its lessons are done.
public sealed class ModuleCardRenderer : PathCardRenderer
{
    public const float Height = 130;

    private const float HeaderHeight = 34;

    private string _link = "";
    /// <summary>
    /// Remains -1 until the first Render.
    /// </summary>
    private int _number = -1;
    private bool _isLocked;

    private ModuleCardRenderer() : base(44) { }

    public static SceneObject Build() => new ModuleCardRenderer().Build("LearnCard_Module", Height);

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var module = item["module"].AsText;
        var path = item["learn_path"].AsText;
        _link = item["link"].AsText;
        _number = (item.Has("display_number") ? item["display_number"] : item["module_number"]).AsInt;
        // The loaded collection's count wins over the item's, unless it is missing or 0.
        var lessons = ActivityDataManager.Instance?.GetCollectionLength(module) is { } known and > 0
            ? known : item["lessons"].AsInt;
        var visits = Visits.Value;
        // Capped, so that 7 completed lessons in a module of 5 show as 5/5.
        var done = Math.Min(lessons, visits.GetCompletedLessonsCountForCollection(module));
        var isDone = lessons > 0 && visits.HasModuleCompleted(module, lessons);
        // Locked only if the item asks for it and names the previous module with its lessons, this
        // module was never visited, and the previous one isn't completed.
        _isLocked = IsLocked(item, visits);
        StepAside(item, context);
        Draw(item, done, lessons);
        ShowMedal(isDone, isNew: isDone);
        // Nothing selected yet counts as module 1. GoOn then selects the following module, but
        // never an earlier one: completing 3 turns 2 into 4 and leaves 5 as it is.
        ShowAsNext(!isDone && Math.Max(1, visits.GetSelectedModuleForCollection(path)) == _number);
        if (isDone)
            GoOn(path);
    }

    public override void Select()
    {
        // A locked module isn't opened directly; the popup gets its number and link.
        if (_isLocked)
            SkipToModulePopup.Open(_number, _link);
        else
            RouterSingleton.PushUrl(_link);
    }

    /// Whoever has been here once may come back.
    private static bool IsLocked(JsonNode item, ContentVisitData visits) =>
        item["soft_lock"].AsBool && item.Has("previous_module") && item.Has("previous_module_lessons")
        && visits.GetContentVisitState(item["link"].AsText) < ContentState.Visited
        && !visits.HasModuleCompleted(item["previous_module"].AsText, item["previous_module_lessons"].AsInt);

    /// An early card that is drawn again doesn't lead the learner back.
    private void GoOn(string path) => Visits.Swap(visits =>
        visits.GetSelectedModuleForCollection(path) > _number && !visits.CollectionAnimate ? visits
            : visits.WithCollectionAnimated(false).WithCollectionModuleSelected(
                path, Math.Max(visits.GetSelectedModuleForCollection(path), _number + 1)));

    private void Draw(JsonNode item, int done, int lessons)
    {
        var unit = item["unit"].AsText;
        var accent = _isLocked ? "learn_module_locked" : "accent-" + unit;
        var bar = Place.Bottom(Progress.Height, 24);
        // Starts at 96 to clear the picture, which ends at 12 + 72 = 84.
        bar.SetOffsets(new(96, 24), new(-14, 24 + Progress.Height));
        // The lesson count stands 44 from the right instead of 16 when the card is locked, which
        // leaves room for the lock. The bar gets a percentage, 75 for 3 of 4 lessons, and 0
        // without lessons, so that nothing is divided by zero.
        Fill(
            new SceneObject("Header")
            {
                Place.Top(HeaderHeight),
                new RoundedImage { Radius = new(Cards.Radius, Cards.Radius, 0, 0), Colour = Looks.Colour(accent) },
                Parts.Text($"MODULE {_number}", "Overline", Place.Inside(14, 0, 80, 0), "white/default",
                    vertical: VerticalAlignment.Middle),
                Parts.Text($"{done}/{lessons}", "Overline", Place.Right(_isLocked || done == lessons ? 44 : 16, 60, HeaderHeight), "white/default",
                    HorizontalAlignment.Right, VerticalAlignment.Middle),
            }.With(_isLocked ? [Parts.Icon("lock", Place.Right(16, 16, 16), "white/default")] : []),
            _isLocked ? PathTile.Locked(Place.At(12, 46, 72, 72), item["icon"].AsText)
                : PathTile.Build(Place.At(12, 46, 72, 72), item["icon"].AsText, "surface-" + unit, accent, "border-" + unit),
            Parts.Text(item["title"].AsText, "Title 2", Place.Inside(96, HeaderHeight + 4, 14, 36),
                _isLocked ? "text-secondary" : null, vertical: VerticalAlignment.Middle),
            Progress.Bar(bar, lessons > 0 ? 100f * done / lessons : 0, accent));
    }
}

using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="DataLink">The lesson's name among the activities. Without one, the item has the members of an activity
/// itself.</param>
/// <param name="SoftLock">Whether the lesson is locked until the previous one is completed.</param>
[GenerateJson("learn_new")]
internal sealed partial record LessonItem(
    string? DataLink = null, string Link = "", int? DisplayNumber = null, bool SoftLock = false,
    int PreviousLessonNumber = 0) : PathItem;

/// <summary>The card of a lesson. It shows what kind of lesson it is, and whether it is completed, locked or the next
/// one.</summary>
public sealed class LearnCardRenderer : PathCardRenderer
{
    public const float Height = 88;

    /// <summary>Lessons are wider than modules, so their cards are moved sideways less. This is their share of a
    /// module's offset.</summary>
    internal const float OffsetFactor = 0.6f;

    private const int MaxStars = 3;

    /// <summary>The members of a lesson's JSON that become parameters of its URL.</summary>
    private static readonly string[] CopiedParameters =
    [
        "show_settings", "navigate_back", "lesson_number", "module_number", "bpm", "training_mode", "training_text",
        "chord_alt", "hidenav",
    ];

    /// <summary>Collections that list lessons of other collections. Their cards only show whether a lesson is
    /// new.</summary>
    private static readonly string[] SkillLists = ["strum_patterns", "chords"];

    private const string RingColour = "white/default";

    private string _link = "";
    private bool _isLocked;
    private CardSwishSetter? _swish;

    private LearnCardRenderer() : base(36) { }

    public static SceneObject Build() => new LearnCardRenderer().Build("LearnCard", Height);

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        LessonItem item = new(json);
        var path = ActivityDataManager.Instance;
        var lesson = item.DataLink is null ? json : path?.GetNodeWithKey(item.DataLink) ?? JsonNode.Missing;
        var (collection, number) = (lesson["collection"].AsText, lesson["lesson_number"].AsInt);
        _link = LinkOf(item, lesson);
        var visits = Visits.Value;
        var isNumbered = number > 0 && collection.Length > 0;
        var isDone = isNumbered
            ? visits.HasLessonCompleted(collection, number)
            : visits.GetContentVisitState(_link) == ContentState.Completed;
        var next = path?.GetNextLesson(collection);
        var isNext = isNumbered && next == number;
        var isNew = isDone && visits.CollectionAnimate && path?.GetLessonAfter(number, collection) == next;
        _isLocked = !isDone && visits.GetContentVisitState(_link) < ContentState.Completed && item.SoftLock
            && !CheckForPreviousLessonCompletion(collection, item.PreviousLessonNumber);
        ApplyOffset(item, context, OffsetFactor);
        if (lesson.Has("practice_session_index"))
        {
            ShowPracticeTask(item, lesson, context);
            return;
        }

        FillCard(item, lesson, context, isNext && !_isLocked);
        ShowSoftLockAnimation(_link, _isLocked);
        LearnAnimation(isDone && !SkillLists.Contains(collection), isNew, isNext && !_isLocked);
        ShowDot(SkillLists.Contains(collection) && visits.GetContentVisitState(_link) < ContentState.Visited);
        if (isNew)
            Visits.Swap(static current => current.WithCollectionAnimated(false));
    }

    public override void Select()
    {
        if (_isLocked)
        {
            ToastManager.Show(
                "Complete the previous steps to unlock this!", Theme.Icon("lock"), position: ToastPosition.Bottom,
                endsWithPage: true);
        }
        else if (_link.Length > 0)
        {
            RouterSingleton.PushUrl(_link, allowExternal: true);
        }
    }

    /// <summary>Whether the lesson before that of a card is completed. Cards with a soft lock wait for it.</summary>
    internal static bool CheckForPreviousLessonCompletion(string collection, int previousLesson) =>
        Visits.Value.HasLessonCompleted(collection, previousLesson);

    /// <summary>Returns the URL that a card opens. For a lesson of the path, it contains the lesson's position on the
    /// path.</summary>
    internal static string LinkOf(LessonItem item, JsonNode lesson)
    {
        var pathUrl = lesson.Has("lesson_number") && lesson.Has("module_number") && lesson.Has("unit_number")
            ? item.DataLink : null;
        if (item.DataLink is null && !lesson.Has("collection"))
            return item.Link;
        var link = Url.Parse(pathUrl ?? lesson["link"].AsText);
        if (pathUrl is not null)
        {
            foreach (var name in CopiedParameters.Where(lesson.Has))
                link.AddQueryParameter(name, lesson[name].AsText);
        }

        if (lesson.Has("collection"))
            link.AddQueryParameter("collection", lesson["collection"].AsText);
        return link.ToString();
    }

    /// <summary>Shows a task of today's practice, which is never locked. The session may have changed since the page
    /// was built.</summary>
    private void ShowPracticeTask(LessonItem item, JsonNode lesson, IContentRenderingContext context)
    {
        var isDone = CoreModelLocator.CoreModel.Value.PracticeSessionData.CurrentPracticeSession.Tasks?
            .ElementAtOrDefault(lesson["practice_session_index"].AsInt)?.Completed == true;
        _isLocked = false;
        FillCard(item, lesson, context, isNext: false, isDone ? "surface colors/surface-success-2" : null);
        if (isDone)
            _swish?.Randomize(Theme.Colour(RingColour));
        LearnAnimation(isDone, isNew: false, isNext: false);
    }

    private void FillCard(
        LessonItem item, JsonNode lesson, IContentRenderingContext context, bool isNext, string? doneBackground = null)
    {
        var (icon, background, colour) = LessonStyle.ForKind(lesson["card_type"].AsText, lesson["link"].AsText);
        var number = item.DisplayNumber is { } shown ? shown : lesson["lesson_number"];
        var pictureRect = Anchored.Left(12, 64, 64);
        var title = Parts.Label(
            (number.Exists ? number.AsText + ". " : "") + lesson["title"].AsText, "Title 2",
            _isLocked ? "text-secondary" : null);
        title.BalancesLines = true;
        SceneObject textColumn = new("Words")
        {
            Anchored.Inside(88, 6, isNext ? 62 : _isLocked ? 46 : 16, 6),
            new VerticalGroup { Spacing = 2, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
            new SceneObject("Title") { title },
            new SceneObject("Kind")
            {
                new HorizontalGroup { Spacing = 4, Alignment = new(0, 0.5f) },
                new SceneObject("Name")
                {
                    Parts.Label(lesson.Has("content_missing") ? "Coming soon" : lesson["subtitle"].AsText, "Caption 1"),
                },
            }.With(BuildStars(lesson)),
        };
        var tile = _isLocked ? PathCardPicture.BuildLocked(pictureRect, icon)
            : PathCardPicture.Build(pictureRect, icon, doneBackground ?? background, colour, RingColour).WithPicture(
                lesson.Has("image") ? lesson["image"].AsText : null, context, this);
        _swish = tile.GetBelow<CardSwishSetter>(withInactive: true);
        if (lesson.Has("background_shape") && !_isLocked)
            _swish?.Setup(lesson["background_shape"].AsInt - 1, Theme.Colour(RingColour));
        SetContent([tile, textColumn, .. BuildStateIcon(isNext)]);
    }

    private IEnumerable<SceneObject> BuildStateIcon(bool isNext)
    {
        if (_isLocked)
        {
            yield return Parts.Icon("lock", Anchored.Right(18, 20, 20), "grey/600");
        }
        else if (isNext)
        {
            yield return new("Play")
            {
                Anchored.Right(12, 44, 44),
                new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Gradient = Theme.Gradient("action gradient"),
                    Shadow = Theme.Elevation("action"), IsHitTestVisible = false,
                },
                Parts.Icon("play", Anchored.Middle(20, 20), "white/default"),
            };
        }
    }

    /// <summary>Builds the stars that the learner has given themselves for the lesson's song.</summary>
    private IEnumerable<SceneObject> BuildStars(JsonNode lesson)
    {
        var song = lesson["content"]["id"][0].AsText;
        if (song.Length == 0 || _isLocked)
            yield break;
        var stars = Progression.GetSongSelfAssessmentForSongId(
            Progression.ProgressionData.Value.SongSelfAssessmentEvents.Values, song);
        for (var i = 0; i < MaxStars; i++)
        {
            yield return Parts.Icon(
                i < stars ? "star-filled" : "star", RectNode.Fill(), i < stars ? "accent1" : "grey/500")
                .With(new LayoutElement { Preferred = new(14) });
        }
    }
}

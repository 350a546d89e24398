/*
 * Assembles the scene objects of a chord exercise and switches between its instructions and its
 * tips. The constructor does the layout: it makes the middle area, then adds the cards and extras
 * that the exercise type needs, and finally the title bar. Minute exists only in the chord minute
 * and Quiz only in the quiz, so callers must expect null in the other exercises. The instructions
 * and the tip share one place, and the two show methods keep one of them active.
 */
using Tirro.Learn;
using Tirro.UI;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// <summary>Builds the visible parts of an exercise with chords.</summary>
internal sealed class ChordPracticeScreen
{
    private const float InstructionsHeight = 68;
    private const float QuestionTop = 72;

    private readonly SceneObject _instructionsRow;
    private readonly SceneObject _tipRow;
    private readonly TextRandomizer _tip = PracticeTips.Build("Title 1", HorizontalAlignment.Center);

    public ChordPracticeScreen(ExerciseTypes exercise, Action<bool> onQuizSolved, Action onSoundPlayed, Action explain)
    {
        // One player serves the practice and minute cards, so setting its instrument changes the
        // sounds for both cards of a pair. The quiz answers are built without it.
        ChordPracticePlayer player = new() { AudioSource = new(), OnPlayChordSound = { onSoundPlayed } };
        // The names of chords are bold.
        Instructions.Weight = exercise == ExerciseTypes.ChordMinute ? FontWeight.Bold : FontWeight.Medium;
        Instructions.MinSize = 16;
        var top = exercise == ExerciseTypes.ChordQuiz ? QuestionTop : 64;
        _instructionsRow = new("Instructions")
        {
            Anchored.Top(InstructionsHeight, top, PageFrame.Margin), Instructions,
        };
        _tipRow = new("Practice tip", active: false) { Anchored.Top(68, 66, PageFrame.Margin), _tip, _tip.Text };
        var middle = exercise == ExerciseTypes.ChordQuiz
            ? PracticeLayout.PlaceQuestion(QuestionTop, _instructionsRow, _tipRow)
            : PracticeLayout.PlaceInMiddle(_instructionsRow, _tipRow);
        // In the quiz the middle area is itself the task area, so the panel and title bar added
        // below land directly in it.
        TaskArea = exercise == ExerciseTypes.ChordQuiz ? middle : PracticeLayout.PlaceTask(middle);
        SceneObject title = ProgressBar.Object;
        switch (exercise)
        {
            case ExerciseTypes.ChordPractice:
                PracticeBalls balls = new(Anchored.Middle(372, PracticeBall.Size));
                middle.Add(new SceneObject("Balls") { Anchored.Top(PracticeBall.Size, 152), balls.Object });
                Items = [ChordPracticeItems.BuildForPractice(balls, player)];
                Chords = PracticeLayout.PlaceChords(254, 112, Items[0].Object);
                break;
            case ExerciseTypes.ChordMinute:
                Items = [ChordPracticeItems.BuildForMinute(player), ChordPracticeItems.BuildForMinute(player)];
                Minute = new();
                TaskArea.Add(Minute.Object);
                Chords = PracticeLayout.PlaceChords(ChordMinute.ChordsTop, 192, BuildPair(Items));
                // The minute shows a text title in place of the progress bar, whose object then
                // stays outside the scene tree built here.
                title = Parts.Text("Chord Minute", "Title 1", PracticeLayout.TitleRect, null,
                    HorizontalAlignment.Center, VerticalAlignment.Middle);
                break;
            default:
                // The handler takes the finished answers, so Items must be filled before Quiz is
                // created.
                Items = [.. Enumerable.Range(0, 3).Select(static _ => ChordPracticeItems.BuildAnswer())];
                Quiz = new(Items, onQuizSolved);
                TaskArea.Add(Quiz.Panel);
                Chords = PracticeLayout.PlaceChords(
                    160, 168, Quiz.Answers,
                    PracticeLayout.PlaceAnswers(InstructionsHeight, ChordQuizHandler.PanelHeightWithMessage));
                break;
        }

        TaskArea.Add(PracticeLayout.BuildTitleBar(title, explain));
        Object = new("Exercise") { RectNode.Fill(), player, player.AudioSource, Chords, TaskArea };
    }

    public SceneObject Object { get; }

    public SceneObject TaskArea { get; }

    public SceneObject Chords { get; }

    public SceneObject NoChordsMessage { get; } = PracticeLayout.BuildNoChordsMessage();

    public TextLabel Instructions { get; } =
        Parts.Label("", "Heading 2", align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle);

    public IReadOnlyList<ChordPracticeItem> Items { get; }

    public ChordPracticeProgressBar ProgressBar { get; } = new(Anchored.Inside(60, 26, 60, 26));

    public ChordMinute? Minute { get; }

    public ChordQuizHandler? Quiz { get; }

    /// <summary>Sets the tips, of which one is shown each time.</summary>
    public void SetTips(IReadOnlyList<string> tips)
    {
        _tip.Tips = tips;
        // The minute has its own tip card, so it gets the same list; in the other exercises this
        // does nothing.
        Minute?.Tips = tips;
    }

    public void ShowInstructions()
    {
        _instructionsRow.Active = true;
        _tipRow.Active = false;
    }

    /// <summary>Shows a tip in place of the instructions.</summary>
    public void ShowTip()
    {
        _instructionsRow.Active = false;
        _tipRow.Active = true;
    }

    /// <summary>Shows the video buttons when the lessons have loaded.</summary>
    public async System.Threading.Tasks.Task UpdateVideoButtons()
    {
        // Returns when there is no manager or its lessons have already loaded, as the cards then
        // set their video buttons whenever they show a chord. Only a manager still without nodes
        // is waited for.
        if (ActivityDataManager.Instance is not { ActivityNodes: null } path)
            return;
        // WhenAny also continues if the lessons can't be loaded.
        await System.Threading.Tasks.Task.WhenAny(path.DataLoaded);
        // The page may have been closed during the wait, so the buttons are touched only if the
        // object still exists.
        if (Object.Exists)
        {
            foreach (var item in Items)
                item.SetShowVideoButton();
        }
    }

    private static SceneObject BuildPair(IReadOnlyList<ChordPracticeItem> items)
    {
        // The cards are 180 wide and their centres 192 apart, which leaves a gap of 12. They reach
        // from -186 to 186, exactly the PairWidth of 372, so a change to one of these numbers
        // needs the others changed too.
        items[0].Object.Rect.Position = new(-96, 0);
        items[1].Object.Rect.Position = new(96, 0);
        return new("Pair")
        {
            Anchored.Middle(ChordMinute.PairWidth, ChordMinute.PairHeight), items[0].Object, items[1].Object,
        };
    }
}

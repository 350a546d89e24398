/*
 * Checks how the scenes on the stage follow the current activity, and how a scene keeps a model of
 * one type of activity. The tests change the shared _activity and step the host, as scenes load
 * and unload over several steps. RecordingScene notes its loading and unloading in _events, so the
 * order can be checked as well as the result.
 */
using Tamsil.Activity;
using Tamsil.Injection;
using Tamsil.Scene;

namespace Spare.Tests;

public sealed class ActivityTests : StageTest
{
    /// <summary>
    /// Starts as a quiz, so a new controller has scenes to load before the test changes anything.
    /// </summary>
    private readonly Observable<Activity?> _activity = new(new Quiz(1));
    private readonly List<string> _events = [];

    private string Loaded => string.Join(" ", Host.Stage.Scenes.Loaded.Select(s => s.Name).Except(["Persistent"]));

    [Fact]
    public void LoadsTheScenesOfTheActivity()
    {
        RegisterScenes("Stage", "Quiz", "Jam", "Other");
        Host.Stage.Scenes.Open("Other");
        ModelSceneConfiguration<Activity> configuration = new();
        configuration.Set("Quiz", ["Quiz", "Stage"]);
        configuration.Set("Jam", ["Jam"]);
        // Replaces the scenes set for "Jam" above: the expected order is Stage before Jam.
        configuration.Set("Jam", ["Stage", "Jam"]);
        using ModelSceneController<Activity?> controller = new(_activity, configuration);

        Host.Step(5);
        Assert.Equal("Other Quiz Stage", Loaded);
        _activity.Value = new Quiz(2);
        // Set without a step after Quiz(2), which leaves no trace. Stage belongs to both
        // activities and stays loaded: the events are just +Jam and -Quiz.
        _activity.Value = new Jam();
        Host.Step(10);
        Assert.Equal("Other Stage Jam", Loaded);
        // Null is not skipped, though a quiz follows at once: Stage and Jam are unloaded, and
        // Stage is loaded anew with Quiz.
        _activity.Value = null;
        _activity.Value = new Quiz(3);
        Host.Step(20);

        Assert.Equal("Other Quiz Stage", Loaded);
        Assert.Equal(
            "+Quiz +Stage +Jam -Quiz -Stage -Jam +Quiz +Stage", string.Join(" ", _events));
    }

    [Fact]
    public void LoadsTheNextActivityAfterAMissingScene()
    {
        RegisterScenes("Jam");
        ModelSceneConfiguration<Activity> configuration = new();
        configuration.Set("Quiz", ["Missing"]);
        configuration.Set("Jam", ["Jam"]);
        using ModelSceneController<Activity?> controller = new(_activity, configuration);
        Host.Step(5);

        _activity.Value = new Jam();
        Host.Step(5);

        Assert.Equal("Jam", Loaded);
    }

    [Fact]
    public void ASceneKeepsTheLastActivityOfItsType()
    {
        Container container = new();
        container.BindCursor<Activity?>(_activity);
        // No quiz is current when the installer runs, so the cursor starts with the default,
        // Quiz(0).
        _activity.Value = new Jam();
        container.Inject(new("Quiz") { new QuizInstaller() });
        var quiz = container.ResolveMutableCursor<Quiz>();
        List<int> seen = [];
        quiz.Subscribe(value => seen.Add(value.Question));

        // While a jam is current, this changes neither the activity nor the cursor: 7 is missing
        // from what was seen. Once a quiz is current, Reset(3) reaches the activity.
        quiz.Reset(new(7));
        Assert.IsType<Jam>(_activity.Value);
        _activity.Value = new Quiz(2);
        quiz.Reset(new(3));
        Assert.Equal(new Quiz(3), _activity.Value);
        _activity.Value = new Jam();

        Assert.Equal([0, 2, 3], seen);
        Assert.Equal(3, quiz.Value.Question);
    }

    private void RegisterScenes(params string[] names)
    {
        for (var i = 0; i < names.Length; i++)
        {
            // Copied for the function below, which runs later; by then i would have moved on.
            var name = names[i];
            Host.Stage.Scenes.Register(i, name, () => new(name) { new RecordingScene(_events) });
        }
    }

    private abstract record Activity;

    private sealed record Quiz(int Question) : Activity;

    private sealed record Jam : Activity;

    private sealed class RecordingScene(List<string> told) : SceneTransitionController
    {
        public override void SceneDidLoad()
        {
            if (Name != "Other")
                told.Add("+" + Name);
        }

        public override async Task ScenePrepareUnload()
        {
            // Makes unloading finish later than it was asked for, so the controller has to wait
            // for it.
            await Task.Yield();
            told.Add("-" + Name);
        }
    }

    private sealed class QuizInstaller : PolymorphicModelInstaller<Quiz, Activity?>
    {
        protected override void InstallBindings() => InstallModel(readOnly: false);

        protected override Quiz CreateDefaultModel() => new(0);
    }
}

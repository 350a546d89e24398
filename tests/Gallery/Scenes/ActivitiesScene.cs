/*
 * Shows a different set of scenes for each type of activity held in one observable. The segments
 * and Director write Game.Activity, and Director hands that observable to a scene controller
 * together with a table from activity names to scene names. Each activity's page gets its own
 * container on top of Game's, where Installer provides the model in its concrete type. Told writes
 * that model as text and changes it when the button is clicked, while Fade handles the page's
 * coming and going.
 */
using Tamsil.Activity;
using Tamsil.DependencyInjection;
using Tamsil.Injection;
using Tamsil.Scene;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>A model with three activities. Each has a scene that sees the model in its own type. Two of them share the
/// scene with the instrument, which stays loaded between them.</summary>
public static class ActivitiesScene
{
    private const string Instrument = "Instrument";

    /// <summary>
    /// The names of the derived types serve as configuration keys and as scene names, tied together
    /// by nameof.
    /// </summary>
    private abstract record Activity;

    private sealed record Tuning(string String) : Activity;

    private sealed record Playing(int Bar) : Activity;

    private sealed record Resting(int Breaths) : Activity;

    /// <summary>
    /// The order of the labels must match the numbers in Game.Begin. Choosing a segment puts in a
    /// fresh activity, so "Play" starts at bar 1 again.
    /// </summary>
    public static SceneObject Build() => new("Activities")
    {
        new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("Activities"), new Director(),
        Segments.Build(
            ["Tune", "Play", "Rest"], 0, i => Stage.GetState<Game>().Activity.Value = Game.Begin(i),
            Anchored.Top(Segments.Height, 76, 20)),
    };

    /// <summary>Registers the scenes once, however often this one is opened.</summary>
    private sealed class Game
    {
        private readonly Container _container = new();

        public Game()
        {
            // Property initialisers run before this body, so Activity already exists here. The
            // page containers are created on top of this one.
            _container.BindCursor(Activity);
            var scenes = Stage.Running.Scenes;
            // This page shows no model, so it is built without PageOf and its container.
            scenes.Register(1, Instrument, static () => Page(
                Instrument, 160, Kit.Icon("ukulele", Anchored.Middle(100, 100), "action-primary")));
            scenes.Register(2, nameof(Tuning), () => PageOf<Tuning>(
                static now => $"String {now.String}", static now => new(now.String == "G" ? "C" : "G")));
            scenes.Register(3, nameof(Playing), () => PageOf<Playing>(
                static now => $"Bar {now.Bar}", static now => new(now.Bar + 1)));
            scenes.Register(4, nameof(Resting), () => PageOf<Resting>(
                static now => $"Breath {now.Breaths}", static now => new(now.Breaths + 1)));
            Configuration.Set(nameof(Tuning), [nameof(Tuning), Instrument]);
            Configuration.Set(nameof(Playing), [nameof(Playing), Instrument]);
            // Instrument is missing from this list, so resting has its page alone.
            Configuration.Set(nameof(Resting), [nameof(Resting)]);
        }

        /// <summary>
        /// Null stands for no activity, which Director sets when it is destroyed.
        /// </summary>
        public Observable<Activity?> Activity { get; } = new();

        public ModelSceneConfiguration<Activity> Configuration { get; } = new();

        /// <summary>
        /// Numbers other than 0 and 1 give Resting. Installer relies on 0 to 2 covering all three
        /// types.
        /// </summary>
        public static Activity Begin(int number) => number switch
        {
            0 => new Tuning("G"),
            1 => new Playing(1),
            _ => new Resting(1),
        };

        private SceneObject PageOf<T>(Func<T, string> tell, Func<T, T> next) where T : Activity
        {
            // Created ahead of the page because the label and the button's handler both need this
            // same instance.
            Told<T> told = new() { Tell = tell };
            return new Container(_container).Inject(Page(
                typeof(T).Name, 380, new SceneObject("Model") { new Installer<T>(), told },
                new SceneObject("Text") { Anchored.Top(40, 30), told.Label },
                Buttons.Secondary("Go on", () => told.Swap(next), Anchored.Bottom(Buttons.Height, 24, 24))));
        }
    }

    /// <summary>
    /// The card is 190 high. The instrument's card at 160 thus ends at 350, clear of the activity's
    /// card at 380 when both scenes are loaded. Alpha starts at 0 because Fade raises it after
    /// loading.
    /// </summary>
    private static SceneObject Page(string name, float y, params IEnumerable<SceneObject> content) => new(name)
    {
        new Canvas { ReferenceSize = new(412, 892), Order = 1 }, new Group { Alpha = 0 }, new Fade(),
        new SceneObject("Card")
        {
            Anchored.Top(190, y, 20), new RoundedImage { Radius = 20, Shadow = Theme.Elevation("2") },
        }.With(content),
    };

    private sealed class Installer<T> : PolymorphicModelInstaller<T, Activity?> where T : Activity
    {
        /// <summary>
        /// The model must be writable, since the "Go on" button swaps it.
        /// </summary>
        protected override void InstallBindings() => InstallModel(readOnly: false);

        /// <summary>
        /// Picks the starting value by type: for Playing, the three candidates are Tuning, Playing
        /// and Resting, and OfType leaves Playing(1). A new activity type missing from Begin's
        /// first three numbers would make First throw.
        /// </summary>
        protected override T CreateDefaultModel() => Enumerable.Range(0, 3).Select(Game.Begin).OfType<T>().First();
    }

    private sealed class Told<T> : DiViewModelComponent<T>
    {
        public required Func<T, string> Tell { get; init; }

        public TextLabel Label { get; } = Kit.Label("", "Heading 2", align: HorizontalAlignment.Center);

        /// <summary>
        /// The label is created empty and gets its text only here.
        /// </summary>
        protected override void ModelDidUpdate(T newValue)
        {
            base.ModelDidUpdate(newValue);
            Label.Text = Tell(newValue);
        }
    }

    private sealed class Fade : SceneTransitionController
    {
        private const float Seconds = 0.3f;

        public override void SceneDidLoad() => Object.Get<Group>()?.TweenAlpha(1, Seconds);

        /// <summary>
        /// The task lasts as long as the tween, so the page can fade out before it is unloaded. The
        /// delay runs on the stage's clock, as frames do.
        /// </summary>
        public override Task ScenePrepareUnload()
        {
            Object.Get<Group>()?.TweenAlpha(0, Seconds);
            return Task.Delay(TimeSpan.FromSeconds(Seconds), Stage.Running.Clock.Provider);
        }
    }

    /// <summary>Begins with the first activity, and removes its scenes at the end.</summary>
    private sealed class Director : Behaviour
    {
        private ModelSceneController<Activity?>? _scenes;

        /// <summary>
        /// The first activity is set before the controller is created, so the controller starts
        /// with a value.
        /// </summary>
        protected override void StartStep()
        {
            var game = Stage.GetState<Game>();
            game.Activity.Value = Game.Begin(0);
            _scenes = new(game.Activity, game.Configuration);
        }

        protected override void DestroyStep()
        {
            // Null goes in while the controller still exists, so that it can react to the end of
            // the activity before it is disposed.
            Stage.GetState<Game>().Activity.Value = null;
            _scenes?.Dispose();
        }
    }
}

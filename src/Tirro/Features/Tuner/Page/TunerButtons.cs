using Tirro.Model;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The buttons that leave the tuner: back, skip and continue. Which of them are shown depends on how the
/// learner has come.</summary>
internal sealed class TunerButtons
{
    private readonly SceneObject _skip;
    private readonly SceneObject _skipInOnboarding;
    private readonly SceneObject _confirmTuned;
    private readonly SceneObject _continue = Buttons.Primary("Go on", BackFromTuner, RectNode.Fill());

    /// <summary>Shown to learners who tune in the middle of a lesson or a song.</summary>
    private readonly SceneObject _back = Buttons.Back(BackFromTuner);

    /// <param name="skipped">Called when the learner doesn't want to tune now.</param>
    /// <param name="tuned">Called when the learner says that all strings are in tune.</param>
    public TunerButtons(Action skipped, Action tuned)
    {
        _skip = Skip(BackFromTuner);
        _skipInOnboarding = Skip(static () => RouterSingleton.PushUrl("home/"));
        Object = new("Ways") { RectNode.Fill(), BuildTitle(), _skip, _skipInOnboarding };
        _confirmTuned = Buttons.Primary("All four are in tune", tuned, RectNode.Fill());
        ContinueArea = new("Way on") { Anchored.Middle(ModeSwitch.Width, Buttons.Height), _continue, _confirmTuned };
        _continue.Active = _confirmTuned.Active = _skip.Active = _skipInOnboarding.Active = false;

        SceneObject Skip(Action leave) => Buttons.Tertiary("Skip", () =>
        {
            skipped();
            leave();
        }, Anchored.TopRight(4, 12, 56, Buttons.IconSize));
    }

    public SceneObject Object { get; }

    /// <summary>The area with the button that leads on once the instrument is in tune.</summary>
    public SceneObject ContinueArea { get; }

    /// <summary>Shows the button that says that all strings are in tune. By ear only the learner can tell.</summary>
    public bool AsksWhetherTuned { set => _confirmTuned.Active = value; }

    /// <summary>Shows the buttons that suit how the learner has come to the tuner.</summary>
    public void Show(TunerType type)
    {
        _skip.Active = type == TunerType.Slim && ActivityUrl.Parse(RouterSingleton.CurrentUrl).IsLesson;
        _skipInOnboarding.Active = type == TunerType.TunerFtux;
        _back.Active = type == TunerType.Slim;
    }

    public void ShowContinue()
    {
        _continue.Active = true;
        _skip.Active = false;
    }

    public static void BackFromTuner() => RouterSingleton.PopUrl();

    private SceneObject BuildTitle() => new("Title")
    {
        Anchored.TopLeft(20, 12, 160, Buttons.IconSize), new HorizontalGroup { Alignment = new(0, 0.5f) }, _back,
        new SceneObject("Tune") { Parts.Label("Tune", "Heading 2") },
    };
}

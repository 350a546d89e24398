using Tirro.Learning;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Tune;

/// <summary>The ways out of the tuner. Which ones there are depends on how the learner has come.</summary>
internal sealed class TunerWays
{
    private readonly SceneObject _skip, _skipFirst;

    /// <summary>For visits in the middle of something else, where no other page is offered.</summary>
    private readonly SceneObject _back = Buttons.Icon("back", BackFromTuner, colour: "text-primary");

    public TunerWays(Action skipped)
    {
        _skip = Skip(BackFromTuner);
        _skipFirst = Skip(static () => RouterSingleton.PushUrl("home/"));
        Object = new("Ways") { RectNode.Fill(), Title(), _skip, _skipFirst };
        GoOn.Active = _skip.Active = _skipFirst.Active = false;

        SceneObject Skip(Action leave) => Buttons.Quiet("Skip", () =>
        {
            skipped();
            leave();
        }, Place.TopRight(4, 12, 56, Buttons.IconSize));
    }

    public SceneObject Object { get; }

    /// <summary>Comes once the instrument is in tune.</summary>
    public SceneObject GoOn { get; } =
        Buttons.Primary("Go on", BackFromTuner, Place.Middle(ModeSwitch.Width, Buttons.Height));

    public void Show(TunerType type)
    {
        _skip.Active = type == TunerType.Slim && ActivityAddress.Of(RouterSingleton.CurrentUrl).IsLesson;
        _skipFirst.Active = type == TunerType.TunerFtux;
        _back.Active = type == TunerType.Slim;
    }

    public void OfferToGoOn() => (GoOn.Active, _skip.Active) = (true, false);

    private static void BackFromTuner() => RouterSingleton.PopUrl();

    private SceneObject Title() => new("Title")
    {
        Place.At(20, 12, 160, Buttons.IconSize), new HorizontalGroup { Alignment = new(0, 0.5f) }, _back,
        new SceneObject("Tune") { Parts.Label("Tune", "Heading 2") },
    };
}

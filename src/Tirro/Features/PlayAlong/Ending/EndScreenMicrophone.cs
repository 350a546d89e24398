using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A note that takes the place of the chords after a song that couldn't be heard. Its button lets the learner
/// allow the microphone or put on headphones.</summary>
internal sealed class EndScreenMicrophone
{
    private const float Height = 148;

    private readonly TextLabel _message = Parts.Label("", "Body 2");
    private readonly SceneObject _button;

    public EndScreenMicrophone(Action allowListening)
    {
        _button = Buttons.Secondary(
            "Let Tirro listen", allowListening, Anchored.Bottom(Buttons.CardHeight, 14, 16), "microphone");
        Object = new("Unheard")
        {
            Anchored.Top(Height, 40), new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new SceneObject("Words") { Anchored.Top(48, 16, 16), _message }, _button,
        };
    }

    public SceneObject Object { get; }

    /// <summary>Explains what the learner can do to be heard the next time.</summary>
    public void Show(HearingObstacle obstacle)
    {
        _message.Text = obstacle == HearingObstacle.None
            ? "Tirro hears you now. Play another round, and you see how each chord went."
            : $"We couldn't listen this time. {ChordTrackingInfo.GetAdvice(obstacle)} to see how each chord went.";
        // Only the permission and the headphones can be settled with the button.
        _button.Active = obstacle is HearingObstacle.NoPermission or HearingObstacle.Loudspeaker;
        Object.Rect.Height = _button.Active ? Height : Height - Buttons.CardHeight - 14;
    }
}

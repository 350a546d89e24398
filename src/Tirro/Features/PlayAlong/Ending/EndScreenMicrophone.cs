using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Stands in place of the chords after a song to which nobody listened, and offers to listen to the next
/// round.</summary>
internal sealed class EndScreenMicrophone
{
    private const float Height = 148;

    private readonly TextLabel _message = Parts.Label("", "Body 2");
    private readonly SceneObject _button;

    public EndScreenMicrophone(Action listen)
    {
        _button = Buttons.Secondary(
            "Let Tirro listen", listen, Anchored.Bottom(Buttons.CardHeight, 14, 16), "microphone");
        Object = new("Unheard")
        {
            Anchored.Top(Height, 40), new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new SceneObject("Words") { Anchored.Top(48, 16, 16), _message }, _button,
        };
    }

    public SceneObject Object { get; }

    /// <summary>What the learner can do to be heard; nothing once they are.</summary>
    public void Show(string? missing)
    {
        _message.Text = missing is null
            ? "Tirro hears you now. Play another round, and you see how each chord went."
            : $"We couldn't listen this time. {missing} to see how each chord went.";
        _button.Active = missing is not null;
        Object.Rect.Height = missing is null ? Height - Buttons.CardHeight - 14 : Height;
    }
}

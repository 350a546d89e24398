using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Leaves a moment to hear the tune in the head, and then lets the learner go on.</summary>
internal sealed class AudiateSlide : EarTrainingSlide
{
    private const string PreCooldownText = "Let it play once more, where nobody else hears it.";
    private const string PostCooldownText = "Ready? Any octave is fine.";

    public AudiateSlide(Action echo) : base("Hear it in your head", null)
    {
        var words = Centred("", "Body 1");
        EchoButton echoButton = new(echo) { OnCooldownFinished = { () => words.Text = PostCooldownText } };
        Object.With(new SceneObject("Wait") { new LayoutElement { Preferred = new(-1, 48) }, words }, new("Echo row")
        {
            new LayoutElement { Preferred = new(-1, 120) }, new HorizontalGroup { Alignment = new(0.5f, 0.5f) },
            echoButton.Object,
        });
        SlidedInto.AddListener(() =>
        {
            words.Text = PreCooldownText;
            echoButton.StartCooldown();
        });
    }
}

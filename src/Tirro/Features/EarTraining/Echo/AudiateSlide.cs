namespace Tirro.EarTraining;

/// <summary>Gives the learner a moment to imagine the tune before they play it.</summary>
internal sealed class AudiateSlide : EarTrainingSlide
{
    /// <summary>Shown while the learner imagines the tune.</summary>
    private const string PreCooldownText = "Let it play once more, where nobody else hears it.";
    /// <summary>Shown once the learner can go on.</summary>
    private const string PostCooldownText = "Ready? Tap the microphone.";

    public AudiateSlide(Action echo) : this(new(echo), BuildCentredText("", "Body 1"))
    {
    }

    private AudiateSlide(EchoButton echoButton, TextLabel label) : base(
        "Hear it in your head", label, WavePicture.WithFadingWaves(echoButton.Object, Theme.Colour("violet/400")))
    {
        echoButton.OnCooldownFinished.AddListener(() => label.Text = PostCooldownText);
        SlidedInto.AddListener(() =>
        {
            label.Text = PreCooldownText;
            echoButton.StartCooldown();
        });
    }
}

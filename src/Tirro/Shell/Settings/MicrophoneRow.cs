/*
 * Builds a row whose text follows the shared microphone consent while the row is enabled; a press
 * only changes the consent, and its Changed event updates the text.
 */
using Tirro.UI;

namespace Tirro.Shell;

/// Tells whether the application may listen, and lets the learner change their mind.
public sealed class MicrophoneRow : Behaviour
{
    private readonly TextLabel _value;

    private MicrophoneRow(TextLabel value) => _value = value;

    private static MicrophoneConsent Consent => Stage.Running.MicrophoneConsent;

    public static SceneObject Build()
    {
        var value = Rows.Value();
        var row = Rows.Leading("microphone", "Microphone", Ask, value);
        row.Add(new MicrophoneRow(value));
        return row;
    }

    protected override void EnableStep()
    {
        Consent.Changed += Show;
        // The event tells only of later changes, so the current state is read once here.
        Show(Consent.IsGiven);
    }

    /// <summary>
    /// Undoes the subscription of EnableStep, or each enabling would add another handler.
    /// </summary>
    protected override void DisableStep() => Consent.Changed -= Show;

    private static void Ask()
    {
        // The request stores its answer in the consent itself. In the popup, only index 1, "Stop
        // listening", withdraws it.
        if (!Consent.IsGiven)
            MicPermission.RequestMicrophonePermission();
        else
            MessagePopup.Show(
                "Tirro can hear you play",
                "It listens only while you tune or play. Without it, nothing can follow your chords.",
                "Keep listening", "Stop listening").Then(static answer => Consent.IsGiven = answer.index != 1);
    }

    private void Show(bool isAllowed) => _value.Text = isAllowed ? "Allowed" : "Not allowed";
}

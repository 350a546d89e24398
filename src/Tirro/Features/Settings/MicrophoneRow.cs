using Orvo.Core.Utility;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Settings;

/// <summary>A row that shows the microphone in use and whether it may be used, and lets the learner change
/// that.</summary>
public sealed class MicrophoneRow : Behaviour
{
    private readonly TextLabel _value = Rows.Value();

    private MicrophoneRow() => _value.OverflowMode = TextOverflow.Ellipsis;

    private static MicrophoneConsent Consent => Stage.Running.MicrophoneConsent;

    public static SceneObject Build()
    {
        MicrophoneRow microphone = new();
        return Rows.Link("microphone", "Microphone", microphone.ChangeConsent, microphone._value).With(microphone);
    }

    protected override void EnableStep()
    {
        Consent.Changed += Show;
        Stage.Running.SoundDevicesChanged += Show;
        Show();
    }

    protected override void DisableStep()
    {
        Consent.Changed -= Show;
        Stage.Running.SoundDevicesChanged -= Show;
    }

    private void ChangeConsent()
    {
        // If the answer stays the same, no event is raised, so this updates the text.
        if (!Consent.IsGiven)
        {
            MicPermission.RequestMicrophonePermission().Then(_ => Show());
        }
        else if (Stage.Running.Host.MicrophoneNames.Count == 0)
        {
            ModalPopup.Show(
                PopupFrame.Medal("microphone"), "No microphone found",
                "Plug one in, and Tirro can follow your chords. Songs and lessons work without one, too.", "OK");
        }
        else
        {
            ModalPopup.Show(
                PopupFrame.Medal("microphone"), "Tirro can hear you play",
                "It listens only while you tune or play. Without it, nothing can follow your chords.",
                "Keep listening", "Stop listening").Then(static answer => Consent.IsGiven = answer.index != 1);
        }
    }

    private void Show(bool isAllowed) => Show();

    private void Show() => _value.Text = MicPermission.MicrophonePermission switch
    {
        PermissionState.Granted => Stage.Running.Host.MicrophoneNames switch
        {
            // The device in use comes first, but may have no name.
            [] => "None found",
            ["", ..] => "Allowed",
            [var deviceName, ..] => deviceName,
        },
        PermissionState.Denied => "Not allowed",
        _ => "Off",
    };
}

using Orvo.Core.Utility;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells whether the application may listen, and to what, and lets the learner change their mind.</summary>
public sealed class MicrophoneRow : Behaviour
{
    private readonly TextLabel _value = Rows.Value();

    private MicrophoneRow() => _value.OverflowMode = TextOverflow.Ellipsis;

    private static MicrophoneConsent Consent => Stage.Running.MicrophoneConsent;

    public static SceneObject Build()
    {
        MicrophoneRow microphone = new();
        return Rows.Link("microphone", "Microphone", microphone.Ask, microphone._value).With(microphone);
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

    private void Ask()
    {
        // Whoever refuses what was never allowed changes nothing but the words.
        if (!Consent.IsGiven)
            MicPermission.RequestMicrophonePermission().Then(_ => Show());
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
            [] => "None found",
            ["", ..] => "Allowed",
            [var heard, ..] => heard,
        },
        PermissionState.Denied => "Not allowed",
        _ => "Off",
    };
}

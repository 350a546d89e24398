/*
 * Follows one microphone component through a missing device, activation, and a pause of the
 * application, checking when the device is open and that no sample is lost.
 */
namespace Spare.Tests;

public sealed class MicrophoneTests : StageTest
{
    [Fact]
    public void IsClosedWhileInactive()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.HasMicrophone = false;
        Modules.Audio.Microphone microphone = new();
        List<float> received = [];
        microphone.OnAudioInput = (samples, _, _) => received.AddRange(samples);
        Show(new SceneObject("Ears") { microphone });
        microphone.Active = true;
        Host.Step(60);
        // Deactivated before a device turns up, the component must not open it later.
        microphone.Active = false;
        Host.HasMicrophone = true;
        Host.Step(60);
        Assert.False(Host.IsMicrophoneOpen);

        microphone.Active = true;
        Host.Step(5);
        received.Clear();
        // The values rise and none occurs twice, so a lost, doubled or misplaced sample breaks the
        // comparison.
        var sound = Enumerable.Range(1, 100_000).Select(static i => i / 100_000f).ToArray();
        Host.PlayIntoMicrophone(sound);
        Host.Step(150);
        var from = received.IndexOf(sound[0]);
        Assert.Equal(sound, received.GetRange(from, sound.Length));
        Host.Pause();
        Host.Step();
        Assert.False(Host.IsMicrophoneOpen);
        // The component stayed active during the pause, so resuming reopens the device.
        Host.Resume();
        Host.Step(5);
        Assert.True(Host.IsMicrophoneOpen);
    }
}

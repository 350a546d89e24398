using Modules.Audio;

namespace Spare.Tests;

public sealed class MicrophoneTests : StageTest
{
    [Fact]
    public void TheMicrophoneStaysClosedOnceNobodyWantsToHear()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.HasMicrophone = false;
        Modules.Audio.Microphone microphone = new();
        List<float> heard = [];
        microphone.OnAudioInput = (samples, _, _) => heard.AddRange(samples);
        Show(new SceneObject("Ears") { microphone });
        microphone.Active = true;
        Host.Step(60);
        microphone.Active = false;
        Host.HasMicrophone = true;
        Host.Step(60);
        Assert.False(Host.IsMicrophoneOpen);

        microphone.Active = true;
        Host.Step(5);
        heard.Clear();
        var sound = Enumerable.Range(1, 100_000).Select(static i => i / 100_000f).ToArray();
        Host.Speak(sound);
        Host.Step(150);
        var from = heard.IndexOf(sound[0]);
        Assert.Equal(sound, heard.GetRange(from, sound.Length));
        Host.Pause();
        Host.Step();
        Assert.False(Host.IsMicrophoneOpen);
        Host.Resume();
        Host.Step(5);
        Assert.True(Host.IsMicrophoneOpen);
    }
}

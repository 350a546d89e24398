/*
 * Feeds noise into the microphone and checks what an analyzer component passes to its overrides.
 * Recorder keeps the notices and samples, which the test compares with the sound once the
 * component is disabled.
 */
using Modules.Audio;
using Support.Sounds;

namespace Spare.Tests;

public sealed class ManagedAudioAnalyzerTests : StageTest
{
    [Fact]
    public void ReceivesFullBlocksWhileEnabled()
    {
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        // Consent and synchronous input are set before the component is shown, since showing it
        // starts the recording.
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Recorder recorder = new();
        Show(new SceneObject("Ears") { recorder });
        var sound = Noise.White(0.5, 0.1);
        Host.PlayIntoMicrophone(sound);
        Host.Step(30);
        recorder.Enabled = false;
        Host.Step(5);
        Assert.False(Host.IsMicrophoneOpen);
        Assert.Equal(["begin 44100", "end"], recorder.Notices);
        // Samples arrive in whole blocks, so up to one block at the end of the sound may be
        // missing when recording stops.
        Assert.Equal(0, recorder.Samples.Count % ManagedAudioAnalyzer.BufferSize);
        // Whatever was recorded before the sound began is skipped.
        var from = recorder.Samples.IndexOf(sound[0]);
        var count = Math.Min(sound.Length, recorder.Samples.Count - from);
        Assert.InRange(count, sound.Length - ManagedAudioAnalyzer.BufferSize, sound.Length);
        Assert.Equal(sound[..count], recorder.Samples.GetRange(from, count));
    }

    private sealed class Recorder : ManagedAudioAnalyzer
    {
        public List<string> Notices { get; } = [];

        public List<float> Samples { get; } = [];

        protected override void OnBegin(float sampleRate) => Notices.Add($"begin {sampleRate}");

        protected override void OnProcess(float[] buffer, int frameCount) =>
            Samples.AddRange(buffer.AsSpan(0, frameCount));

        protected override void OnEnd() => Notices.Add("end");
    }
}

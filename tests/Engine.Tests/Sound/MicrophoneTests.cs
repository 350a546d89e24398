/*
 * Checks when the stage's microphone opens its device, what its listeners receive and which state
 * it reports when the device is refused, missing, taken, silent or muted. The host simulates the
 * device through flags such as IsMicrophoneTaken, and the tests step it to let time pass.
 * TestListener gathers samples for comparison.
 */
namespace Engine.Tests;

public sealed class MicrophoneTests : StageTest
{
    [Fact]
    public void IsOpenOnlyWithListenersAndConsent()
    {
        TestListener one = new(), two = new();
        var microphone = Host.Stage.Microphone;
        microphone.Add(one);
        Assert.False(Host.IsMicrophoneOpen);
        Host.Stage.MicrophoneConsent.IsGiven = true;
        microphone.Add(two);
        Host.PlayIntoMicrophone(Wave.Ramp(2000));
        Host.Step(2);
        // Two steps deliver 735 samples each, so 1470 of the 2000 have arrived.
        Assert.Equal(Wave.Ramp(2000)[..1470], one.Samples);
        Assert.Equal(one.Samples, two.Samples);
        microphone.Remove(one);
        // The second listener is still there, so the pause alone closes the device, and Resume
        // opens it again.
        Host.Pause();
        Assert.False(Host.IsMicrophoneOpen);
        Host.Resume();
        Assert.True(Host.IsMicrophoneOpen);
        Host.Stage.MicrophoneConsent.IsGiven = false;
        Assert.False(Host.IsMicrophoneOpen);
        // With consent given again, the removal of the last listener is the only reason left for a
        // closed device.
        Host.Stage.MicrophoneConsent.IsGiven = true;
        microphone.Remove(two);
        Assert.False(Host.IsMicrophoneOpen);
    }

    [Fact]
    public void DeliversSoundToAllListenersDespiteAFailure()
    {
        var file = Path.Combine(Host.Folders.Data, "said.wav");
        Directory.CreateDirectory(Host.Folders.Data);
        // The file holds two frames with 0.1 and 0.2 on the left and 0.9 on the right. The
        // listener gets the left channel, followed by silence.
        File.WriteAllBytes(file, Wave.File([0.1f, 0.9f, 0.2f, 0.9f], channels: 2));
        Host.Stage.MicrophoneConsent.IsGiven = true;
        TestListener ear = new();
        // Added first, so that its exception comes before the other listener's turn.
        Host.Stage.Microphone.Add(new FailingListener());
        Host.Stage.Microphone.Add(ear);
        Host.PlayIntoMicrophone(file);
        Host.Step();
        Assert.Equal([0.1f, 0.2f, 0], ear.Samples[..3]);
        Assert.Single(TakeExceptions());
    }

    [Fact]
    public void ReportsProblemsAndRecovers()
    {
        var microphone = Host.Stage.Microphone;
        TestListener ear = new();
        microphone.Add(ear);
        Assert.Equal(MicrophoneState.Refused, microphone.State);
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.Step(2);
        Assert.Equal(MicrophoneState.Open, microphone.State);
        Assert.True(microphone.IsHearing);

        Host.UnplugMicrophone();
        Host.Step();
        Assert.Equal(MicrophoneState.Missing, microphone.State);
        Assert.False(microphone.IsHearing);
        // The device is back, but another user holds it, so the state goes from Missing to Busy.
        Host.HasMicrophone = Host.IsMicrophoneTaken = true;
        Host.Step(70);
        Assert.Equal(MicrophoneState.Busy, microphone.State);
        Host.IsMicrophoneTaken = false;
        // The microphone recovers by itself: 70 steps, a little over a second, are enough for it
        // to notice the freed device.
        Host.Step(70);
        Assert.True(microphone.IsHearing);

        Host.IsMicrophoneTaken = true;
        // Losing an open device shows first in IsHearing. The state is checked only after a longer
        // wait.
        Host.Step(30);
        Assert.False(microphone.IsHearing);
        Host.Step(200);
        Assert.Equal(MicrophoneState.Busy, microphone.State);
        Host.IsMicrophoneTaken = false;
        Host.Step(70);
        Assert.Equal(MicrophoneState.Open, microphone.State);
        microphone.Remove(ear);
        Assert.Equal(MicrophoneState.Off, microphone.State);
    }

    [Fact]
    public void ReopensADeviceThatDeliversNoSamples()
    {
        var microphone = Host.Stage.Microphone;
        TestListener ear = new();
        Host.Stage.MicrophoneConsent.IsGiven = true;
        // The first two openings yield no samples. That counts as Busy after 200 steps, and a
        // later attempt succeeds within the next 400.
        Host.SilentAttempts = 2;
        microphone.Add(ear);
        Host.Step(200);
        Assert.Equal(MicrophoneState.Busy, microphone.State);
        Assert.Empty(ear.Samples);
        Host.Step(400);
        Assert.True(microphone.IsHearing);
        Assert.Equal(MicrophoneState.Open, microphone.State);
        // Adding a listener anew starts without delay, whatever failures came before.
        microphone.Remove(ear);
        microphone.Add(ear);
        Host.Step(2);
        Assert.True(microphone.IsHearing);
    }

    [Fact]
    public void ReportsAMutedDevice()
    {
        var microphone = Host.Stage.Microphone;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.IsMicrophoneMuted = true;
        microphone.Add(new TestListener());
        // Silence is reported as Muted only after a while: 400 steps are too few, 500 are enough.
        // The first sound ends that state within two steps.
        Host.Step(400);
        Assert.Equal(MicrophoneState.Open, microphone.State);
        Host.Step(100);
        Assert.Equal(MicrophoneState.Muted, microphone.State);
        Host.IsMicrophoneMuted = false;
        Host.Step(2);
        Assert.Equal(MicrophoneState.Open, microphone.State);
    }

    private sealed class FailingListener : IMicrophoneListener
    {
        public void OnSamples(ReadOnlySpan<float> samples) => throw new InvalidOperationException("Deaf.");
    }

    private sealed class TestListener : IMicrophoneListener
    {
        public List<float> Samples { get; } = [];

        /// <summary>
        /// Copies the samples, since a span can't be kept after the call.
        /// </summary>
        public void OnSamples(ReadOnlySpan<float> samples) => Samples.AddRange(samples);
    }
}

namespace Spare.Tests;

public sealed class MicrophoneClipTests : StageTest
{
    [Fact]
    public void AClipTakesWhatIsHeardAndBeginsAgainWhenFull()
    {
        Assert.Null(MicrophoneClip.Start());
        Host.Stage.MicrophoneConsent.IsGiven = true;
        using var recording = MicrophoneClip.Start(1000.0 / Microphone.Rate);
        Assert.NotNull(recording);
        float[] spoken = [.. Enumerable.Range(0, 1470).Select(static i => i / 1470f)];
        Host.Speak(spoken);
        Host.Step(2);
        Assert.Equal(470, recording.Position);
        var heard = new float[1000];
        recording.Clip.Read(heard, recording.Position);
        Assert.Equal(spoken[470..], heard);
        recording.Dispose();
        Assert.False(Host.IsMicrophoneOpen);
    }
}

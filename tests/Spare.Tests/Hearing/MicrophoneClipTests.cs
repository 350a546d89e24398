/*
 * Records more than a looping clip can hold and reads back what is left.
 */
namespace Spare.Tests;

public sealed class MicrophoneClipTests : StageTest
{
    [Fact]
    public void RecordsInALoop()
    {
        Assert.Null(MicrophoneClip.Start());
        Host.Stage.MicrophoneConsent.IsGiven = true;
        using var recording = MicrophoneClip.Start(1000.0 / Microphone.Rate);
        Assert.NotNull(recording);
        float[] spoken = [.. Enumerable.Range(0, 1470).Select(static i => i / 1470f)];
        Host.PlayIntoMicrophone(spoken);
        Host.Step(2);
        // The clip holds 1000 samples, so 1470 wrap around to 470. Reading from there starts at
        // the oldest sample still kept, number 470.
        Assert.Equal(470, recording.Position);
        var recorded = new float[1000];
        recording.Clip.Read(recorded, recording.Position);
        Assert.Equal(spoken[470..], recorded);
        recording.Dispose();
        Assert.False(Host.IsMicrophoneOpen);
    }
}

/*
 * Checks that an AudioProcessor whose native constructor yields a null pointer reports this and
 * leaves the host running. The processor is shown, read, disabled and destroyed in that order, and
 * the log is compared at the end.
 */
using Modules.Audio;
using Support.Sounds;

namespace Audio.Tests;

public sealed class NativeComponentTests : StageTest
{
    [Fact]
    public void AComponentWithoutItsNativeInstanceLogsErrorsAndKeepsRunning()
    {
        ProcessorWithoutInstance processor = new();
        Show(new SceneObject("Ears") { processor });
        Assert.Contains(
            $"Constructor for {nameof(ProcessorWithoutInstance)} returned a native null pointer",
            Assert.Single(TakeExceptions()).Text);
        Assert.False(processor.HasInstance);
        Assert.Contains(
            "Native null pointer", Assert.Throws<InvalidOperationException>(processor.ReadParameter).Message);
        // Disabling logs the second error. Destroying the object afterwards must add no third, as
        // the list is compared whole.
        processor.Enabled = false;
        processor.Object.Destroy();
        Host.Step();
        Assert.Equal(
            ["was enabled with no instance set", "was disabled with no instance set"],
            Host.Log.Where(static line => line.Level == LogLevel.Error).Select(
                static line => line.Text.Trim().Split("] ")[^1]));
    }

    private sealed class ProcessorWithoutInstance : AudioProcessor
    {
        public void ReadParameter() => GetParameter(0);

        /// <summary>
        /// Zero is the null pointer that sets off the errors.
        /// </summary>
        protected override nint NativeConstructor() => 0;
    }
}

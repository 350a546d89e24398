using Modules.Audio;
using Support.Sounds;

namespace Audio.Tests;

public sealed class NativeComponentTests : StageTest
{
    [Fact]
    public void WithoutAnInstanceItSaysSoAndLivesOn()
    {
        Nothing nothing = new();
        Show(new SceneObject("Ears") { nothing });
        Assert.Contains("Constructor for Nothing returned a native null pointer", Assert.Single(TakeExceptions()).Text);
        Assert.False(nothing.HasInstance);
        Assert.Contains("Native null pointer", Assert.Throws<InvalidOperationException>(nothing.Ask).Message);
        nothing.Enabled = false;
        nothing.Object.Destroy();
        Host.Step();
        Assert.Equal(
            ["was enabled with no instance set", "was disabled with no instance set"],
            Host.Log.Where(static line => line.Level == LogLevel.Error).Select(
                static line => line.Text.Trim().Split("] ")[^1]));
    }

    private sealed class Nothing : AudioProcessor
    {
        public void Ask() => GetParameter(0);

        protected override nint NativeConstructor() => 0;
    }
}

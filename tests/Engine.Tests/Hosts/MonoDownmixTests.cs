namespace Engine.Tests;

public sealed class MonoDownmixTests
{
    private readonly MonoDownmix _downmix = new();

    [Theory]
    [InlineData(1, 1, 1)]
    [InlineData(1, 0, 0.5)]
    [InlineData(0, 1, 0.5)]
    [InlineData(1, -1, 1)]
    [InlineData(1, -0.7, 0.85)]
    public void MixesChannelsThatMayBeOpposite(float left, float right, float level) =>
        Assert.Equal([level, -level], Mix(left, right, -left, -right));

    /// <summary>In a quiet room, the noise of each channel remains.</summary>
    [Fact]
    public void NoiseDoesNotChangeTheMix()
    {
        Mix(1, -1);
        Assert.Equal([-0.25f, 0.5f], Mix(0.5f, 1, 1, 0));
        Mix(1, 1);
        Assert.Equal([-0.25f, 0.5f], Mix(0.5f, -1, 1, 0));
    }

    private float[] Mix(params float[] stereo) => _downmix.Mix(stereo).ToArray();
}

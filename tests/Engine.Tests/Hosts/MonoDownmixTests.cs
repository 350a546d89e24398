namespace Engine.Tests;

public sealed class MonoDownmixTests
{
    private readonly MonoDownmix _downmix = new();

    [Theory]
    [InlineData(1, 1, 1)]
    [InlineData(1, 0, 0.5)]
    [InlineData(0, 1, 0.5)]
    [InlineData(1, -1, 1)]
    [InlineData(1, -0.875, 0.9375)]
    public void MixesChannelsThatMayBeOpposite(float left, float right, float level) =>
        Assert.Equal([level, -level], Mix(left, right, -left, -right));

    /// <summary>Strings that fade into noise stay audible, and one bump on an ordinary microphone is soon over.</summary>
    [Fact]
    public void SubtractsUntilTheDifferenceIsSofter()
    {
        Mix(1, -1);
        Assert.Equal([0.75f], Mix(1, -0.5f));
        Assert.Equal([0.75f], Mix(1, 0.5f));
        Assert.Equal([0.25f], Mix(1, -0.5f));
    }

    private float[] Mix(params float[] stereo) => _downmix.Mix(stereo).ToArray();
}

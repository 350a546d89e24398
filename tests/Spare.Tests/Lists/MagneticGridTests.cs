/*
 * Checks that MagneticGrid brings a ScrollView to rest at one of its snap positions. Each case
 * sets a start position and a velocity, steps until the movement has ended and compares where the
 * view stands.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class MagneticGridTests : StageTest
{
    private readonly ScrollView _view = new() { Content = LongContent(2500) };

    public MagneticGridTests() => Show(new SceneObject("View")
    {
        At(0, 0, 400, 500), _view, new MagneticGrid { ScrollRect = _view, SnapPositions = [0, 0.25f, 0.5f, 0.75f, 1] },
        new SceneObject("Content") { _view.Content },
    });

    [Theory]
    [InlineData(0.55f, 0, 0.5f)]
    [InlineData(0.45f, 0, 0.5f)]
    [InlineData(0.5f, 0, 0.5f)]
    [InlineData(0.5f, 100, 0.5f)]
    [InlineData(0.95f, 2000, 0.5f)]
    public void SnapsToTheNearestPosition(float from, float speed, float settled)
    {
        _view.NormalisedPosition = new(0, from);
        _view.Velocity = new(0, speed);
        Host.Step(600);
        Assert.Equal(settled, _view.NormalisedPosition.Y, 0.01f);
        Assert.Equal(0, _view.Velocity.Y);
    }
}

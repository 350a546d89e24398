namespace Orvo.UI.Visual;

/// Ways to draw the same thing, the best one first.
public sealed class MaterialShaderAlternatives(params IReadOnlyList<ShaderFallback> alternatives)
{
    /// The place of the way that is in use.
    public int Current { get; private set; }

    public void Use(int place)
    {
        Current = place;
        alternatives[place].Use();
    }

    public void StepDown(float fps)
    {
        if (Current + 1 < alternatives.Count && fps < alternatives[Current + 1].FpsThreshold)
            Use(Current + 1);
    }
}

/// Sets a look, for when there are fewer frames a second than this.
public sealed record ShaderFallback(Action Use, int FpsThreshold = 40);

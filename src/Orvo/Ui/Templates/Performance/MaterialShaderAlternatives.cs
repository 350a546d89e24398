namespace Orvo.UI.Visual;

/// <summary>Ways to draw the same thing, the best one first.</summary>
public sealed class MaterialShaderAlternatives(params IReadOnlyList<ShaderFallback> alternatives)
{
    /// <summary>The place of the way that is in use.</summary>
    public int Current { get; private set; }

    public void Use(int place)
    {
        Current = place;
        alternatives[place].Use();
    }

    public void StepDown(float fps)
    {
        if (Current + 1 < alternatives.Count && fps < alternatives[Current + 1].FPSThreshold)
            Use(Current + 1);
    }
}

/// <summary>Sets a look, for when there are fewer frames a second than this.</summary>
public sealed record ShaderFallback(Action Use, int FPSThreshold = 40);

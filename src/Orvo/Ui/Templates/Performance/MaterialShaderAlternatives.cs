namespace Orvo.UI.Visual;

/// <summary>Alternative ways to draw something, the best one first.</summary>
public sealed class MaterialShaderAlternatives(params IReadOnlyList<ShaderFallback> alternatives)
{
    /// <summary>The index of the current alternative.</summary>
    public int Current { get; private set; }

    public void Use(int index)
    {
        Current = index;
        alternatives[index].Use();
    }

    /// <summary>Changes to the next alternative if the frame rate is below its threshold.</summary>
    public void StepDown(float fps)
    {
        if (Current + 1 < alternatives.Count && fps < alternatives[Current + 1].FPSThreshold)
            Use(Current + 1);
    }
}

/// <summary>An alternative for frame rates below this threshold.</summary>
public sealed record ShaderFallback(Action Use, int FPSThreshold = 40);

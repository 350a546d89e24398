using Orvo.UI;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Paper that flies up when a popup opens.</summary>
internal static class Confetti
{
    private static readonly Dictionary<ConfettiColor, string[]> Papers = new()
    {
        [ConfettiColor.Reds] = ["coral/300", "coral/500", "yellow/300"],
        [ConfettiColor.Cyans] = ["blue/200", "blue/400", "g-chord"],
        [ConfettiColor.Yellows] = ["yellow/300", "yellow/500", "coral/200"],
        [ConfettiColor.Mixed] = ["a-chord", "c-chord", "d-chord", "e-chord", "f-chord", "g-chord"],
    };

    public static SceneObject Build(ConfettiColor colours)
    {
        ParticleBurst papers = new() { Origin = new(0.5f, 0.8f), Spread = 160 };
        papers.Colours.AddRange(Papers[colours].Select(Looks.Colour));
        return new("Confetti")
        {
            RectNode.Fill(), new LayoutElement { Ignored = true }, papers, new AtStart(papers.Play),
        };
    }
}

/// <summary>Happens once a popup is seen, which may have waited for its turn.</summary>
internal sealed class AtStart(Action happens) : Behaviour
{
    protected override void StartStep() => happens();
}

/// <summary>The paper that falls when something is completed.</summary>
public sealed record ConfettiConfig(
    ConfettiColor Color = ConfettiColor.Reds, ConfettiType Type = ConfettiType.Center, string Id = "");

public enum ConfettiColor
{
    Reds,
    Cyans,
    Yellows,
    Mixed,
}

public enum ConfettiType
{
    Sides,
    Center,
}

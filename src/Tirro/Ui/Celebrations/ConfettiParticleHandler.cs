namespace Tirro.UI;

/// <summary>Confetti that flies from the middle or from both sides, behind the content.</summary>
internal sealed class ConfettiParticleHandler : Component
{
    private static readonly Dictionary<ConfettiColor, string[]> Palettes = new()
    {
        [ConfettiColor.Reds] = ["coral/300", "coral/500", "yellow/300"],
        [ConfettiColor.Cyans] = ["blue/200", "blue/400", "g-chord"],
        [ConfettiColor.Yellows] = ["yellow/300", "yellow/500", "coral/200"],
        [ConfettiColor.Mixed] = ["a-chord", "c-chord", "d-chord", "e-chord", "f-chord", "g-chord"],
    };

    private readonly ParticleBurst[] _center = [new() { Origin = new(0.5f, 0.6f), Speed = 2000, Count = 140 }];
    private readonly ParticleBurst[] _sides =
    [
        new() { Origin = new(0, 0.6f), Direction = 45, Spread = 60, Count = 40 },
        new() { Origin = new(1, 0.6f), Direction = 135, Spread = 60, Count = 40 },
    ];
    private ConfettiConfig _config = new();

    /// <summary>Builds the confetti's object, and adds this component to it.</summary>
    private ConfettiParticleHandler() => _ =
        new SceneObject("Confetti") { RectNode.Fill(), new LayoutElement { Ignored = true }, this }
            .With(_center.Concat(_sides).Select(static burst => new SceneObject("Papers")
            {
                RectNode.Fill(), burst,
            }));

    /// <summary>Builds confetti for the card of a popup. It flies behind the card, and continues to fall after the
    /// popup has closed.</summary>
    public static SceneObject BuildAroundCard(ConfettiConfig config)
    {
        ConfettiParticleHandler confetti = new();
        confetti.LoadParticleConfig(config);
        return confetti.Object.With(new RunAtStart(() =>
        {
            if (confetti.Object.Parent?.Parent is not { } below)
                return;
            confetti.Object.SetParent(below);
            confetti.Object.MoveToBack();
            confetti.PlayConfetti();
            confetti.Object.Destroy(confetti._center[0].Seconds + 0.5f);
        }));
    }

    /// <summary>Shows confetti behind the content of a page.</summary>
    public static void FlyBehind(SceneObject page, ConfettiConfig config)
    {
        ConfettiParticleHandler confetti = new();
        confetti.LoadParticleConfig(config);
        page.Add(confetti.Object.With(new RunAtStart(confetti.PlayConfetti)));
        confetti.Object.MoveToBack();
    }

    /// <summary>Sets the confetti for the next <see cref="PlayConfetti"/>.</summary>
    public void LoadParticleConfig(ConfettiConfig config) => _config = config;

    public void PlayConfetti()
    {
        foreach (var burst in _config.Type == ConfettiType.Sides ? _sides : _center)
        {
            burst.Colours.Clear();
            burst.Colours.AddRange(Palettes[_config.Color].Select(Theme.Colour));
            burst.Play();
        }
    }
}

/// <summary>Runs an action when its object is first shown, such as a popup that had to wait.</summary>
internal sealed class RunAtStart(Action action) : Behaviour
{
    protected override void StartStep() => action();
}

/// <summary>The colours and the direction of confetti.</summary>
public sealed record ConfettiConfig(
    ConfettiColor Color = ConfettiColor.Reds, ConfettiType Type = ConfettiType.Center, string Id = "");

public enum ConfettiColor
{
    Reds,
    Cyans,
    Yellows,
    Mixed,
}

/// <summary>From where confetti flies.</summary>
public enum ConfettiType
{
    Sides,
    Center,
}

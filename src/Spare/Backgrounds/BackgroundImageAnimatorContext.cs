namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Marks a page whose background moves to the page that opens in front of it.</summary>
public sealed class BackgroundImageAnimatorContext : BasicBehaviour
{
    /// <summary>The final position of a background on the page to which it moves.</summary>
    public sealed record TransitionConfig
    {
        /// <summary>The type of background to which this applies.</summary>
        public required string Type { get; init; }

        public LayoutType LayoutType { get; init; }

        /// <summary>The duration of the movement in seconds.</summary>
        public float Duration { get; init; }

        /// <summary>The distance of the background's upper edge from that of the page to which it moves.</summary>
        public float OffsetY { get; init; }

        /// <summary>The horizontal offset from the centre of the page to which the background moves.</summary>
        public float OffsetX { get; init; }

        public float Scale { get; init; }

        /// <summary>The blur radius, relative to the image's height.</summary>
        public float Blur { get; init; } = 0.03f;
    }

    public required BackgroundImageAnimator Animator { get; init; }

    public IReadOnlyList<TransitionConfig> TransitionConfigurations { get; init; } = [];

    public SceneObject? CurrentBackground { get; private set; }

    public string CurrentType { get; private set; } = "";

    /// <summary>The background's image, if it can still change.</summary>
    public IObservable<Sprite?>? Image { get; private set; }

    public IReadOnlyList<TransitionConfig> CurrentTypeConfigs => TransitionConfigsForType(CurrentType);

    /// <summary>Called by the page before it is covered.</summary>
    public void Prepare(SceneObject background, string type, IObservable<Sprite?>? image = null)
    {
        Contract.Assert(image is null || background.GetBelow<TileImage>(withInactive: true) is not null,
            "The background has nothing to show its image on.");
        CurrentBackground = background;
        CurrentType = type;
        Image = image;
    }

    public IReadOnlyList<TransitionConfig> TransitionConfigsForType(string type)
    {
        TransitionConfig[] configs = [.. TransitionConfigurations.Where(config => config.Type == type)];
        Contract.Assert(configs.Length > 0, $"There is no transition for backgrounds of the type \"{type}\".");
        return configs;
    }
}

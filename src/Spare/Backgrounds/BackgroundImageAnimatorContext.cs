namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Sits on a page whose background travels along to the page that covers it.</summary>
public sealed class BackgroundImageAnimatorContext : BasicBehaviour
{
    /// <summary>Where a background ends up.</summary>
    public sealed record TransitionConfig
    {
        /// <summary>The kind of background that this is for.</summary>
        public required string Type { get; init; }

        public LayoutType LayoutType { get; init; }

        /// <summary>In seconds.</summary>
        public float Duration { get; init; }

        /// <summary>How far the upper edge ends up below that of the covering page.</summary>
        public float OffsetY { get; init; }

        /// <summary>From the middle of the covering page.</summary>
        public float OffsetX { get; init; }

        public float Scale { get; init; }

        /// <summary>How far colours run, as a part of the picture's height.</summary>
        public float Blur { get; init; } = 0.03f;
    }

    public required BackgroundImageAnimator Animator { get; init; }

    public IReadOnlyList<TransitionConfig> TransitionConfigurations { get; init; } = [];

    public SceneObject? CurrentBackground { get; private set; }

    public string CurrentType { get; private set; } = "";

    /// <summary>The background's picture, for one that may still change.</summary>
    public IObservable<Sprite?>? Image { get; private set; }

    public IReadOnlyList<TransitionConfig> CurrentTypeConfigs => TransitionConfigsForType(CurrentType);

    /// <summary>To be called by the page before it is covered.</summary>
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

namespace Orvo.UI.Visual;

using Orvo.Core;

/// Sits on a page whose background travels along to the page that covers it.
public sealed class BackgroundImageAnimatorContext : BasicBehaviour
{
    /// Where a background ends up.
    public sealed record TransitionConfig
    {
        /// The kind of background that this is for.
        public required string Type { get; init; }

        public LayoutType LayoutType { get; init; }

        /// In seconds.
        public float Duration { get; init; }

        /// How far the upper edge ends up below that of the covering page.
        public float OffsetY { get; init; }

        /// From the middle of the covering page.
        public float OffsetX { get; init; }

        public float Scale { get; init; }

        /// How far colours run, as a part of the picture's height.
        public float Blur { get; init; } = 0.03f;
    }

    public required BackgroundImageAnimator Animator { get; init; }

    public IReadOnlyList<TransitionConfig> TransitionConfigurations { get; init; } = [];

    public SceneObject? CurrentBackground { get; private set; }

    public string CurrentType { get; private set; } = "";

    /// The background's picture, for one that may still change.
    public IObservable<Sprite?>? Image { get; private set; }

    public IReadOnlyList<TransitionConfig> CurrentTypeConfigs => TransitionConfigsForType(CurrentType);

    /// To be called by the page before it is covered.
    public void Prepare(SceneObject background, string type, IObservable<Sprite?>? image = null)
    {
        Contract.Assert(image is null || background.GetBelow<TileImage>(withInactive: true) is not null,
            "The background has nothing to show its image on.");
        (CurrentBackground, CurrentType, Image) = (background, type, image);
    }

    public IReadOnlyList<TransitionConfig> TransitionConfigsForType(string type)
    {
        TransitionConfig[] configs = [.. TransitionConfigurations.Where(config => config.Type == type)];
        Contract.Assert(configs.Length > 0, $"There is no transition for backgrounds of the type \"{type}\".");
        return configs;
    }
}

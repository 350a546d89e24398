using TransitionConfig = Orvo.UI.Visual.BackgroundImageAnimatorContext.TransitionConfig;

namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Moves a copy of a page's background to the page that opens in front of it, where it is scaled and blurred,
/// and back when that page is closed.</summary>
public sealed class BackgroundImageAnimator : BasicBehaviour
{
    private const int BlurLevels = 6;

    /// <summary>If a sharper image is loaded late, its blur is first reduced by this factor, and then grows to its full
    /// strength.</summary>
    private const float LateBlurFactor = 2.4494898f;
    private const float LateBlurSeconds = 2;

    private IReadOnlyList<TransitionConfig> _configs = [];
    private SceneObject? _original;
    private SceneObject? _copy;
    private RectNode? _target;
    private (Vector2 Position, Vector2 Scale, Vector2 Size) _initialLayout;
    private BackgroundImageBlurMapDecorator? _blurredImage;
    private Sequence? _transition;
    private SimpleAnimator? _detailsAnimator;

    /// <summary>Animations that appear and disappear with the background.</summary>
    public SimpleAnimator? AdditionalAnimations { get; init; }

    /// <summary>The configuration for the current layout type.</summary>
    public TransitionConfig? CurrentConfig => LayoutManager.Instance is { } layout
        ? layout.GetBestCompatibleLayoutConfig(_configs, static config => config.LayoutType)
        : _configs.FirstOrDefault(static config => config.LayoutType == LayoutType.Any);

    private TileImage? Tile => _copy.OrNull()?.GetBelow<TileImage>(withInactive: true);

    public void Appear(
        SceneObject originalBackground, IReadOnlyList<TransitionConfig> currentConfigs, RectNode target,
        IObservable<Sprite?>? image = null)
    {
        var picture = originalBackground.GetBelow<TileImage>(withInactive: true);
        Contract.Assert(image is null || picture is not null, "The background has nothing to show its image on.");
        Contract.Assert(currentConfigs.Count > 0, "There is no transition for the background.");
        RestoreOriginal();
        _configs = currentConfigs;
        _target = target;
        _original = originalBackground;
        var size = originalBackground.Rect.Size;
        var copy = _copy = originalBackground.Copy(target.Object, keepWorldTransform: true);
        _initialLayout = (copy.Rect.LocalPosition, copy.Rect.Scale, size);
        if (image is not null)
            _blurredImage = new(image, BlurLevels);
        else if (picture is not null)
            _blurredImage = new(picture.Sprite, BlurLevels);
        originalBackground.GetOrAdd<Group>().Alpha = 0;
        // The target's page has just been opened, and gets its size in this frame.
        EngineLast.ExecuteInLateUpdate(() =>
        {
            if (_copy == copy)
                StartTransition(copy);
        });
        LayoutManager.Instance?.OnLayoutTypeChanged.AddListener(OnLayoutChanged);
    }

    public void Disappear(bool animated)
    {
        LayoutManager.Instance?.OnLayoutTypeChanged.RemoveListener(OnLayoutChanged);
        if (!animated || _transition is null)
        {
            AdditionalAnimations?.Scrub(-1, false);
            RestoreOriginal();
            return;
        }

        AdditionalAnimations?.Disappear();
        _transition.PlayBackwards();
        _detailsAnimator?.Appear();
    }

    protected override void DestroyStep()
    {
        LayoutManager.Instance?.OnLayoutTypeChanged.RemoveListener(OnLayoutChanged);
        RestoreOriginal();
    }

    private void StartTransition(SceneObject copy)
    {
        RebuildTransition();
        _transition?.Play();
        _blurredImage.Subscribe(ShowImage);
        _detailsAnimator = copy.Get<SimpleAnimator>();
        _detailsAnimator?.Disappear();
        AdditionalAnimations?.Appear();
    }

    private void RebuildTransition()
    {
        if (_copy.OrNull() is not { } copy || _target.OrNull() is not { } target || CurrentConfig is not { } config)
            return;
        _transition?.Kill();
        var rect = copy.Rect;
        rect.Size = _initialLayout.Size;
        rect.LocalPosition = _initialLayout.Position;
        rect.Scale = _initialLayout.Scale;
        copy.MoveToBack();
        Tile?.Blur = 0;
        Stage.Running.Layout.ForceUpdate(copy);

        // The distance from the centre at which both upper edges coincide.
        var alignedCentreY = (target.Height - config.Scale * rect.Height) / 2;
        var centre = (target.Min + target.Max) / 2 + new Vector2(config.OffsetX, alignedCentreY - config.OffsetY);
        var pivotPosition = centre - config.Scale * (rect.Min + rect.Max) / 2;
        _transition = new Sequence(copy);
        _transition.KeepAfterEnd().Paused().Rewound(RestoreOriginal);
        Insert(rect.TweenLocalPosition(pivotPosition, config.Duration));
        Insert(rect.TweenScale(config.Scale, config.Duration));
        if (Tile is { } tile)
            _transition.Insert(0, Blur(tile, config.Blur, config.Duration));

        void Insert(Tween tween) => _transition.Insert(0, tween.Ease(Ease.InOutQuad));
    }

    private void ShowImage(Sprite? sprite)
    {
        if (Tile is not { } tile || sprite is null)
            return;
        var previousHeight = tile.Sprite?.Texture.Height ?? 0;
        tile.Sprite = sprite;
        // An integer division, so a smaller image gives 0, and doesn't change the blur.
        var ratio = previousHeight > 0 ? sprite.Texture.Height / previousHeight : 0;
        if (CurrentConfig is not { } config || tile.Blur != config.Blur || ratio == 0)
            return;
        tile.Blur /= ratio * LateBlurFactor;
        Blur(tile, config.Blur, LateBlurSeconds);
    }

    private static Tween Blur(TileImage tile, float blur, float seconds) =>
        tile.TweenFloat(() => tile.Blur, value => tile.Blur = value, blur, seconds);

    /// <summary>Called when the layout type changes. Waits a frame for the new layout.</summary>
    private void OnLayoutChanged(LayoutType layout) => CoroutineHost.StartCoroutine(JumpToEnd());

    private IEnumerator<Wait> JumpToEnd()
    {
        yield return Wait.NextFrame;
        RebuildTransition();
        _transition?.GoTo(_transition.Duration);
    }

    /// <summary>Returns the background to its page.</summary>
    private void RestoreOriginal()
    {
        _transition?.Kill();
        _copy?.Destroy();
        _blurredImage?.Dispose();
        if (_original.OrNull()?.Get<Group>() is { } group)
            group.Alpha = 1;
        _transition = null;
        _copy = null;
        _blurredImage = null;
        _original = null;
        _detailsAnimator = null;
    }
}

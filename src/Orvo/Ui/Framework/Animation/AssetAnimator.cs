namespace Orvo.UI;

/// <summary>Combines the animations that <see cref="AssetAnimationConfiguration"/> components describe into two
/// sequences, one to appear and one to disappear.</summary>
public abstract class AssetAnimator : LifecycleBehaviour
{
    /// <summary>The objects that have the <see cref="AssetAnimationConfiguration"/> components.</summary>
    public List<SceneObject> AssetAnimationContainers { get; set; } = [];

    protected Sequence? AppearSequence { get; private set; }

    protected Sequence? DisappearSequence { get; private set; }

    protected virtual IEnumerable<SceneObject> CurrentAssetAnimationContainers => AssetAnimationContainers;

    /// <summary>Creates both sequences anew, for the current layout.</summary>
    public void ResetAnimations()
    {
        AppearSequence?.Kill();
        DisappearSequence?.Kill();
        AppearSequence = MakeSequence();
        DisappearSequence = MakeSequence();
        // Listed first, since an animation can add a component to an object while its components are enumerated.
        AssetAnimationConfiguration[] configurations =
            [.. CurrentAssetAnimationContainers.SelectMany(c => c.GetAll<AssetAnimationConfiguration>())];
        foreach (var configuration in configurations)
        {
            if (configuration.Asset is { } asset)
            {
                foreach (var property in configuration.Props)
                {
                    if (LayoutManager.IsCurrentLayoutCompatibleTo(property.LayoutType))
                        AddAnimation(asset, property);
                }
            }
        }

        PrepareAnimations();
    }

    /// <summary>Moves a sequence to a phase, from 0 at its start to 1 at its end, without playing it. With <paramref
    /// name="force"/>, the values are set even if the sequence is already there.</summary>
    public static void UpdateSequence(Sequence sequence, float phase, bool force)
    {
        var target = phase * sequence.Duration;
        // Moved away first, since a sequence that is already there would set no values.
        if (force && sequence.Position == target)
            sequence.GoTo(target == 0 ? sequence.Duration : 0);
        sequence.GoTo(target);
    }

    protected virtual void PrepareAnimations() { }

    protected override void DestroyStep()
    {
        AppearSequence?.Kill();
        DisappearSequence?.Kill();
        base.DestroyStep();
    }

    private Sequence MakeSequence()
    {
        Sequence sequence = new(this);
        sequence.KeepAfterEnd().Paused();
        return sequence;
    }

    /// <summary>Adds the animation of one property to both sequences.</summary>
    private void AddAnimation(SceneObject asset, AssetAnimationProperty property)
    {
        var rect = asset.Rect;
        var offset = property.Offset;
        switch (property.AnimatedProperty)
        {
            case PropertyType.LocalX:
                AddFloatTweens(() => rect.LocalPosition.X, x => rect.LocalPosition = rect.LocalPosition with { X = x });
                break;
            case PropertyType.LocalY:
                AddFloatTweens(() => rect.LocalPosition.Y, y => rect.LocalPosition = rect.LocalPosition with { Y = y });
                break;
            case PropertyType.AnchorX:
                AddFloatTweens(() => rect.Position.X, x => rect.Position = rect.Position with { X = x });
                break;
            case PropertyType.AnchorY:
                AddFloatTweens(() => rect.Position.Y, y => rect.Position = rect.Position with { Y = y });
                break;
            case PropertyType.ScaleX:
                AddFloatTweens(() => rect.Scale.X, x => rect.Scale = rect.Scale with { X = x });
                break;
            case PropertyType.ScaleY:
                AddFloatTweens(() => rect.Scale.Y, y => rect.Scale = rect.Scale with { Y = y });
                break;
            case PropertyType.ScaleBoth:
                AddTweens(property, rect.TweenScale, new Vector2(offset), rect.Scale);
                break;
            case PropertyType.Opacity:
                AddOpacityAnimation(asset, property);
                break;
            case PropertyType.Color when asset.Get<Graphic>() is { } graphic:
                AddTweens(property, graphic.TweenColour, property.ChangedColor, graphic.Colour);
                break;
            case PropertyType.OffsetMinX:
                AddFloatTweens(() => rect.OffsetMin.X, x => rect.OffsetMin = rect.OffsetMin with { X = x });
                break;
            case PropertyType.OffsetMinY:
                AddFloatTweens(() => rect.OffsetMin.Y, y => rect.OffsetMin = rect.OffsetMin with { Y = y });
                break;
            case PropertyType.OffsetMaxX:
                AddFloatTweens(() => rect.OffsetMax.X, x => rect.OffsetMax = rect.OffsetMax with { X = x });
                break;
            case PropertyType.OffsetMaxY:
                AddFloatTweens(() => rect.OffsetMax.Y, y => rect.OffsetMax = rect.OffsetMax with { Y = y });
                break;
        }

        void AddFloatTweens(Func<float> read, Action<float> write) =>
            AddTweens(property, (to, seconds) => asset.TweenFloat(read, write, to, seconds), offset, read());
    }

    private void AddOpacityAnimation(SceneObject asset, AssetAnimationProperty property)
    {
        if (asset.Get<Group>() is { } group)
            AddTweens(property, group.TweenAlpha, property.Offset, group.Alpha);
        else if (asset.Get<Graphic>() is { } graphic)
            AddTweens(property, graphic.TweenAlpha, property.Offset, graphic.Colour.A);
        else
            Log.Warning($"AssetAnimator.ParseAnimationProperty(): unable to animate opacity for {asset}");
    }

    private void AddTweens<T>(
        AssetAnimationProperty property, Func<T, float, ValueTween<T>> createTween, T hiddenValue, T shownValue)
    {
        // The object disappears from its shown state, even if it was still appearing.
        var restore = createTween(shownValue, 0);
        var disappear = createTween(hiddenValue, property.DisappearDuration);
        disappear.Ease(EasingOf(property.CustomDisappearAnimationCurve, property.DisappearEase));
        DisappearSequence?.Insert(property.DisappearDelay, restore).Insert(property.DisappearDelay, disappear);
        // Created last, because it hides the asset at once, and the shown value is needed above.
        var appear = createTween(hiddenValue, property.AppearDuration).From();
        appear.Ease(EasingOf(property.CustomAppearAnimationCurve, property.AppearEase));
        AppearSequence?.Insert(property.AppearDelay, appear);
    }

    private static Func<float, float> EasingOf(Curve? curve, Ease ease) =>
        curve is null ? time => ease.Evaluate(time) : curve.Evaluate;
}

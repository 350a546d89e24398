namespace Tirro.UI;

/// <summary>Changes how dark the background behind popups is.</summary>
public sealed class TirroPopupVeilHelper : SingletonBehaviour<TirroPopupVeilHelper>
{
    private Tween? _fade;

    public required Group VeilBg { get; init; }

    /// <summary>Fades the background to an opacity from 0 to 1, within <paramref name="duration"/> seconds.</summary>
    public void SetVeilAlpha(float veilAlpha, float duration)
    {
        _fade?.Kill();
        _fade = VeilBg.TweenAlpha(veilAlpha, duration);
    }
}

namespace Tirro.Shell;

/// <summary>Changes how dark the background behind popups is.</summary>
public sealed class TirroPopupVeilHelper : SingletonBehaviour<TirroPopupVeilHelper>
{
    private Tween? _fade;

    public required Group VeilBg { get; init; }

    public void SetVeilAlpha(float veilAlpha, float duration)
    {
        _fade?.Kill();
        _fade = VeilBg.TweenAlpha(veilAlpha, duration);
    }
}

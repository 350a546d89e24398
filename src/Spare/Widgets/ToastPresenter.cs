using System.Globalization;

namespace Tirro.Shell;

/// <summary>A banner on one screen, which shows a short message for a while. A new message takes the place of the
/// last.</summary>
public sealed class ToastPresenter : Behaviour
{
    private const float LongDuration = 10;

    private Routine? _appear;
    private Routine? _dismiss;
    private bool _useParticleEffect;
    private bool _isHiding;

    /// <summary>The first one is for every type that has none.</summary>
    public IReadOnlyList<ToastConfig> Configs { get; init; } = [];

    /// <summary>In seconds, for the messages that follow. Below 1 it is the long one.</summary>
    public float ToastDuration { get; set; }

    public SimpleAnimator? TransitionAnimator { get; init; }

    public required TextLabel Message { get; init; }

    public Icon? Image { get; init; }

    public RoundedImage? Bg { get; init; }

    public ParticleBurst? ConfettiParticles { get; init; }

    /// <summary>Without one, errors are shown as they are.</summary>
    public ErrorMessageWrapper? ErrorMessageWrapper { get; init; }

    public string MessageFormatString { get; init; } = "{0}";

    public string ExceptionFormatString { get; init; } = "{0}";

    /// <summary>With the text that is there.</summary>
    public void Appear() => Appear("");

    public void Appear(string toastMessage) => Show(MessageFormatString, toastMessage);

    public void Appear(string toastMessage, string type)
    {
        SetToast(type);
        Appear(toastMessage);
    }

    public void Appear(Exception exception) => Show(ExceptionFormatString, Describe(exception));

    public void Disappear()
    {
        StopRoutines();
        Hide();
    }

    public void SetToast(string type)
    {
        var config = Configs.FirstOrDefault(c => $"{c.Type}".Equals(type, StringComparison.OrdinalIgnoreCase))
            ?? Configs[0];
        Image?.Shape = config.Image;
        Image?.Colour = ColorStyler.GetColor(config.TextColorId);
        Bg?.Colour = ColorStyler.GetColor(config.BgColorId);
        _useParticleEffect = config.UseParticleEffect;
    }

    protected override void WakeStep()
    {
        if (ToastDuration < 1)
            ToastDuration = LongDuration;
    }

    private void Show(string format, string text)
    {
        Object.Active = true;
        _isHiding = false;
        StopRoutines();
        _appear = StartRoutine(AppearSteps(string.Format(CultureInfo.CurrentCulture, format, text)));
        _dismiss = StartRoutine(DismissSteps());
    }

    private void StopRoutines()
    {
        _appear?.Stop();
        _dismiss?.Stop();
    }

    /// <summary>The animation begins where the layout has put the banner with its new text.</summary>
    private IEnumerator<Wait> AppearSteps(string text)
    {
        if (text.Length > 0)
            Message.Text = text;
        yield return Wait.EndOfFrame;
        if (TransitionAnimator is null)
            yield break;
        TransitionAnimator.Appear();
        if (_useParticleEffect)
            ConfettiParticles?.Play();
    }

    private IEnumerator<Wait> DismissSteps()
    {
        yield return Wait.Seconds(ToastDuration);
        Hide();
    }

    private void Hide()
    {
        _isHiding = true;
        if (TransitionAnimator is null)
            Rest();
        else
            TransitionAnimator.Disappear(Rest);
    }

    /// <summary>A new message may have come in the last moment.</summary>
    private void Rest()
    {
        if (_isHiding)
            Object.Active = false;
    }

    private string Describe(Exception exception) =>
        ErrorMessageWrapper?.Describe(exception).Message ?? exception.Message;
}

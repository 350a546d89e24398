using System.Globalization;

namespace Tirro.Shell;

/// A banner on one screen, which shows a short message for a while. A new message takes the place of the last.
public sealed class ToastPresenter : Behaviour
{
    private const float LongDuration = 10;

    private Routine? _appear;
    private Routine? _dismiss;
    private bool _useParticleEffect;
    private bool _isHiding;

    /// The first one is for every type that has none.
    public IReadOnlyList<ToastConfig> Configs { get; init; } = [];

    /// In seconds, for the messages that follow. Below 1 it is the long one.
    public float ToastDuration { get; set; }

    public SimpleAnimator? TransitionAnimator { get; init; }

    public required TextLabel Message { get; init; }

    public Icon? Image { get; init; }

    public RoundedImage? Bg { get; init; }

    public ParticleBurst? ConfettiParticles { get; init; }

    /// Without one, errors are shown as they are.
    public ErrorMessageWrapper? ErrorMessageWrapper { get; init; }

    public string MessageFormatString { get; init; } = "{0}";

    public string ExceptionFormatString { get; init; } = "{0}";

    /// With the text that is there.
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

    /// The animation begins where the layout has put the banner with its new text.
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

    /// A new message may have come in the last moment.
    private void Rest()
    {
        if (_isHiding)
            Object.Active = false;
    }

    private string Describe(Exception exception) =>
        ErrorMessageWrapper?.Describe(exception).Message ?? exception.Message;
}

using System.Globalization;
using Tirro.Accounts;

namespace Spare;

/// <summary>A banner on a page that shows a short message for a while. A new message replaces the last.</summary>
public sealed class ToastPresenter : Behaviour
{
    private const float DefaultSeconds = 10;

    private Routine? _appearRoutine;
    private Routine? _dismissRoutine;
    private bool _useParticleEffect;
    private bool _isHiding;

    /// <summary>The styles. The first one is used for types that have none.</summary>
    public IReadOnlyList<ToastConfig> Configs { get; init; } = [];

    /// <summary>The duration of the following messages in seconds. Below 1 the default is used.</summary>
    public float ToastDuration { get; set; }

    public SimpleAnimator? TransitionAnimator { get; init; }

    public required TextLabel Message { get; init; }

    public Icon? Image { get; init; }

    public RoundedImage? Bg { get; init; }

    public ParticleBurst? ConfettiParticles { get; init; }

    /// <summary>Converts errors to messages. If null, they are shown unchanged.</summary>
    public ErrorMessageWrapper? ErrorMessageWrapper { get; init; }

    public string MessageFormatString { get; init; } = "{0}";

    public string ExceptionFormatString { get; init; } = "{0}";

    /// <summary>Shows the banner with its current text.</summary>
    public void Appear() => Appear("");

    public void Appear(string toastMessage) => ShowText(MessageFormatString, toastMessage);

    public void Appear(string toastMessage, string type)
    {
        SetToast(type);
        Appear(toastMessage);
    }

    public void Appear(Exception exception) => ShowText(ExceptionFormatString, Describe(exception));

    public void Disappear()
    {
        StopRoutines();
        StartHiding();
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
            ToastDuration = DefaultSeconds;
    }

    private void ShowText(string format, string text)
    {
        Object.Active = true;
        _isHiding = false;
        StopRoutines();
        _appearRoutine = StartRoutine(AppearSteps(string.Format(CultureInfo.CurrentCulture, format, text)));
        _dismissRoutine = StartRoutine(DismissSteps());
    }

    private void StopRoutines()
    {
        _appearRoutine?.Stop();
        _dismissRoutine?.Stop();
    }

    /// <summary>Shows a text. Waits for the layout, whose position the animation starts from.</summary>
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
        StartHiding();
    }

    private void StartHiding()
    {
        _isHiding = true;
        if (TransitionAnimator is null)
            FinishHiding();
        else
            TransitionAnimator.Disappear(FinishHiding);
    }

    /// <summary>Hides the banner, unless a new message was shown meanwhile.</summary>
    private void FinishHiding()
    {
        if (_isHiding)
            Object.Active = false;
    }

    private string Describe(Exception exception) =>
        ErrorMessageWrapper?.Describe(exception).Message ?? exception.Message;
}

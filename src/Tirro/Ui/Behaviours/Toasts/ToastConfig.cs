namespace Tirro.Shell;

public enum ToastType
{
    Success,
    DailyGoalTrack,
    DailyGoalComplete,
    StreakTrack,
}

/// How a kind of toast looks. Colours are keys of the house style.
public sealed record ToastConfig(
    ToastType Type, IconShape Image, string TextColorId, string BgColorId, bool UseParticleEffect = false);

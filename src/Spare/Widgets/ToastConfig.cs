namespace Tirro.Shell;

public enum ToastType
{
    Success,
    DailyGoalTrack,
    DailyGoalComplete,
    StreakTrack,
}

/// <summary>How a kind of toast looks. Colours are keys of the house style.</summary>
public sealed record ToastConfig(
    ToastType Type, IconShape Image, string TextColorId, string BgColorId, bool UseParticleEffect = false);

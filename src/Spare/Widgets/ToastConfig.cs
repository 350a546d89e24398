namespace Spare;

/// <summary>What a toast is about. A toast is a short message that disappears by itself.</summary>
public enum ToastType
{
    Success,
    DailyGoalTrack,
    DailyGoalComplete,
    StreakTrack,
}

/// <summary>The style of a type of toast. Colours are tokens of the theme.</summary>
public sealed record ToastConfig(
    ToastType Type, IconShape Image, string TextColorId, string BgColorId, bool UseParticleEffect = false);

namespace Tirro.Practice;

/// <summary>What the learner has chosen and done on a strumming page, saved so that they can continue there.</summary>
/// <param name="TargetSeconds">How long to practise.</param>
/// <param name="PractisedSeconds">How long the learner has practised.</param>
/// <param name="RelativeTempo">The tempo, relative to the fastest one of the page.</param>
internal sealed record StrumCheckpoint(float TargetSeconds, float PractisedSeconds, float RelativeTempo);

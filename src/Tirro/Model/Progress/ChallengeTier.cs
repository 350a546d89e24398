namespace Tirro.Model;

/// <summary>The chest that an objective of the daily challenge opens, from the smallest to the largest.</summary>
public enum ChallengeTier
{
    Bronze,
    Silver,
    Gold,
}

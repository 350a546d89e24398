namespace Tirro.Model;

/// <summary>From the smallest chest to the largest.</summary>
public enum ChallengeTier
{
    Bronze,
    Silver,
    Gold,
}

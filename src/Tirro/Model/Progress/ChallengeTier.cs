namespace Tirro.Model;

/// From the smallest chest to the largest.
public enum ChallengeTier
{
    Bronze,
    Silver,
    Gold,
}

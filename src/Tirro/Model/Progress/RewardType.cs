/*
 * Tells an Xp reward from none; the default value is Xp, not None.
 */
namespace Tirro.Model;

public enum RewardType
{
    Xp,
    None,
}

/*
 * Tells a promise's states apart; Pending is the default, and Settle leaves it once.
 */
namespace Orvo.Core;

public enum PromiseState
{
    Pending,
    Resolved,
    Rejected,
}

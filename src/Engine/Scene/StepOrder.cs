/*
 * Ranks steps by ascending value from 0, so the default is First, not Normal.
 */
namespace Engine;

public enum StepOrder
{
    First,
    Normal,
    Last,
}

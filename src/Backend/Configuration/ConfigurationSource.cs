/*
 * Tells which layer answers for a key; Remote outranks Default.
 */
namespace Backend;

public enum ConfigurationSource
{
    None = 0,
    Default = 1,
    Remote = 2,
}

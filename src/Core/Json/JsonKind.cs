namespace Orvo.Core;

public enum JsonKind
{
    /// <summary>What a look-up gives where there is nothing.</summary>
    Missing,
    Null,
    Boolean,
    Number,
    Text,
    Array,
    Object,
}

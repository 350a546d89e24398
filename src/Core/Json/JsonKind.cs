namespace Orvo.Core;

public enum JsonKind
{
    /// What a look-up gives where there is nothing.
    Missing,
    Null,
    Boolean,
    Number,
    Text,
    Array,
    Object,
}

namespace Orvo.Core;

public enum JsonKind
{
    /// <summary>The result of a look-up that found nothing.</summary>
    Missing,
    Null,
    Boolean,
    Number,
    Text,
    Array,
    Object,
}

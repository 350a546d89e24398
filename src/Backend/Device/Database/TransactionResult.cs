namespace Backend;

/// <summary>The result of a transaction's callback: the new value, or that nothing is written.</summary>
public readonly record struct TransactionResult
{
    public object? Value { get; private init; }
    public bool IsAborted { get; private init; }

    public static TransactionResult Success(object? value) => new() { Value = value };

    public static TransactionResult Abort() => new() { IsAborted = true };
}

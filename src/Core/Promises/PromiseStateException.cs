namespace Orvo.Core;

/// A promise was settled a second time.
public sealed class PromiseStateException(PromiseState state)
    : InvalidOperationException($"The promise is already {state.ToString().ToLowerInvariant()}.");

namespace Orvo.Core.Extensions.Promise;

/// The value of promises that must have one but carry nothing.
public readonly record struct Void;

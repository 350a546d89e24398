using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Orvo.Core;

/// <summary>Checks assumptions of the code, and throws if one is wrong.</summary>
public static class Contract
{
    /// <summary>Without this compiler symbol, the calls are removed.</summary>
    private const string Symbol = "ORVO_CONTRACTS";

    public class ContractException : Exception
    {
        public ContractException() { }
        public ContractException(string message) : base(message) { }
    }

    public class AssertionException : ContractException
    {
        public AssertionException() { }
        public AssertionException(string message) : base(message) { }
    }

    public class PreconditionException : ContractException
    {
        public PreconditionException() { }
        public PreconditionException(string message) : base(message) { }
    }

    public class PostconditionException : ContractException
    {
        public PostconditionException() { }
        public PostconditionException(string message) : base(message) { }
    }

    [Conditional(Symbol)]
    public static void Assert([DoesNotReturnIf(false)] bool condition, string? message = null)
    {
        if (!condition)
            throw message is null ? new AssertionException() : new AssertionException(message);
    }

    [Conditional(Symbol)]
    public static void Assert(Func<bool> condition, string? message = null) => Assert(condition(), message);

    [Conditional(Symbol)]
    public static void Precondition([DoesNotReturnIf(false)] bool condition, string? message = null)
    {
        if (!condition)
            throw message is null ? new PreconditionException() : new PreconditionException(message);
    }

    [Conditional(Symbol)]
    public static void Precondition(Func<bool> condition, string? message = null) => Precondition(condition(), message);

    [Conditional(Symbol)]
    public static void Postcondition([DoesNotReturnIf(false)] bool condition, string? message = null)
    {
        if (!condition)
            throw message is null ? new PostconditionException() : new PostconditionException(message);
    }

    [Conditional(Symbol)]
    public static void Postcondition(Func<bool> condition, string? message = null) =>
        Postcondition(condition(), message);
}

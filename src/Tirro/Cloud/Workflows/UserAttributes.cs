using Orvo.Core;

namespace Modules.CloudWorkflows;

/// What the server's workflows may know of a learner. The members are named as their nodes are.
[GenerateCursors]
public sealed record UserAttributes
{
    /// Where the learner wants to get news; none without their consent.
    public string? email { get; init; }

    public string? fcm { get; init; }

    public string? utm_campaign { get; init; }

    public string? utm_source { get; init; }

    public string? utm_term { get; init; }

    public string? utm_content { get; init; }
}

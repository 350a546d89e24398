using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Modules.CloudWorkflows;

/// <summary>Values as the server's flows know them and compare them.</summary>
internal static class WorkflowText
{
    [return: NotNullIfNotNull(nameof(value))]
    public static string? Of(object? value) =>
        value is null ? null : Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}

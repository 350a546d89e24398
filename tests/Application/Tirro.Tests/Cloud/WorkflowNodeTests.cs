/*
 * Runs small graphs, one for each row of Graphs, and compares their toasts and other actions with
 * a text joined by commas. RunsEachTypeOfNode places the row's node among helper nodes that it can
 * lead to, then tracks "go" with n from 1 to 3 while simulated time passes. The other test runs no
 * machine: it assembles a graph and checks the addresses of its instructions under several
 * cultures.
 */
using System.Globalization;
using Orvo.Workflow;

namespace Tirro.Tests;

/// <summary>Runs a published graph for each type of node.</summary>
public sealed class WorkflowNodeTests : WorkflowMachineTest
{
    /// <summary>The graphs with their expected actions. Each condition is checked three times, at intervals of 1.5
    /// seconds.</summary>
    public static TheoryData<string, string> Graphs => new()
    {
        { """{ "type": "Toast", "message": "${%n} ${none:nothing}", "trigger": "go" }""", "1 nothing,2 nothing,3 nothing" },
        { """{ "type": "Toast", "message": "two", "trigger": "go[n=2]" }""", "two" },
        { """{ "type": "RepeatCap", "count": 2, "trigger": "go", "next": "say" }""", "1,2" },
        { """{ "type": "WaitForRepeat", "count": 2, "trigger": "go", "next": "say" }""", "2" },
        { """{ "type": "WaitForRepeat", "allowFirstTime": true, "trigger": "go", "next": "say" }""", "1,3" },
        { """{ "type": "IntervalCap", "timeFromNow": "2s", "trigger": "go", "next": "say" }""", "1,3" },
        { """{ "type": "FrequencyCap", "maximum": 1, "timeFromNow": "2s", "trigger": "go", "next": "say" }""", "1" },
        { """{ "type": "Filter", "symbol": "%n", "condition": "NumberGe", "constant": "2", "trigger": "go", "next": "say" }""", "2,3" },
        { """{ "type": "Filter", "symbol": "%n", "condition": "NumberGe", "constant": "2", "excludeMatches": true, "trigger": "go", "next": "say" }""", "1" },
        { """{ "type": "Accumulate", "symbol": "sum", "constant": "${%n}", "trigger": "go", "next": "sum" }""", "=1,=3,=6" },
        { """{ "type": "Accumulate", "symbol": "sum[%n]", "trigger": "go", "next": "sum" }""", "=,=,=" },
        { """{ "type": "WaitForNextEvent", "eventName": "go", "trigger": "go[n=1]", "next": "say" }""", "2" },
        { """{ "type": "WaitForEvent", "eventName": "go", "threshold": 2, "fromNow": true, "trigger": "go[n=1]", "next": "say" }""", "1" },
        { """{ "type": "WaitForCondition", "lhs": "${@level}", "condition": "StringEq", "rhs": "2", "trigger": "go[n=1]", "next": "say" }""", "1" },
        { """{ "type": "AppCondition", "key": "five", "value": "${%n}0", "condition": "NumberLt", "trigger": "go", "next": "say", "onReject": "no" }""", "1,2,no" },
        { """{ "type": "ReadConfiguration", "key": "five", "symbol": "sum", "trigger": "go[n=1]", "next": "sum" }""", "=25" },
        { """{ "type": "Fork", "fork": ["say", "no"], "trigger": "go[n=1]" }""", "1,no" },
        { """{ "type": "Wait", "timeFromNow": "2s", "trigger": "go", "next": "last" }""", "1,3" },
        { """{ "type": "SendEvent", "eventName": "again", "parameters": { "m": "${%n}" }, "trigger": "go[n=2]" }""", "again m=2,heard 2" },
        { """{ "type": "SetUserProperty", "propertyName": "p", "value": "${@datetime}", "trigger": "go[n=7]" }""", "" },
    };

    [Theory]
    [MemberData(nameof(Graphs))]
    public void RunsEachTypeOfNode(string node, string expected)
    {
        // The AppCondition row compares n followed by a 0 with this value: 10 and 20 are below 25
        // but 30 isn't, hence "1,2,no".
        Config["five"] = "25";
        // The tested node brings its own trigger. The helpers run only if it leads to them, except
        // "again", which listens for the event that the SendEvent row sends.
        Publish("w", $$"""
            {
              "again": { "type": "Toast", "message": "heard ${%m}", "trigger": "again" },
              "last": { "type": "CollapseWorkflow", "next": "say" },
              "no": { "type": "Toast", "message": "no" },
              "node": {{node}},
              "say": { "type": "Toast", "message": "${%n}" },
              "sum": { "type": "Toast", "message": "=${sum}" }
            }
            """);
        Publish("level", """{ "a": { "type": "Set", "symbol": "@level", "constant": "${%n}", "trigger": "go" } }""");
        StartMachine();
        // The events come at 0, 1.5 and 3 seconds, so an interval cap of two seconds lets the
        // first and the third through and gives "1,3".
        for (var n = 1; n <= 3; n++)
        {
            Track("go", ("n", n));
            Run(1.5);
        }

        // A wait of two seconds begun at 3 ends at 5, after the loop's 4.5 seconds. In that row
        // the fiber of n=1 wakes at 2 seconds, and its CollapseWorkflow ends the one of n=2, begun
        // at 1.5, which leaves "1,3".
        Run(2.5);
        Assert.Equal(expected, string.Join(',', Effects));
    }

    [Theory]
    [InlineData("en-US")]
    [InlineData("tr-TR")]
    [InlineData("ar-SA")]
    public void NodeAddressesAreTheSameInEveryRunAndCulture(string culture)
    {
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new(culture);
        try
        {
            var program = GraphAssembler.Assemble("wf", JsonNode.Parse("""
                {
                  "namespace": "Orvo.Workflow.V1", "workflow": {
                    "Init": { "type": "Park", "queueId": "q", "dequeueEvent": "e", "tov": { "name": "I" } },
                    "a": { "type": "FrequencyCap", "maximum": 3, "_fork": ["Init"] },
                    "b": { "type": "WaitForEvent", "eventName": "x", "fromNow": true }
                  }
                }
                """), []);
            // The order counts too. Repeated names are numbered within their node: b has
            // machine_instruction§1 and §2, although Init already has a §1.
            Assert.Equal(
                [
                    "wf/Init/", "wf/Init/set_%_queue_id§1",
                    "wf/Init/set_%_queue_prio§1", "wf/Init/set_%_dispatch_event§1",
                    "wf/Init/machine_instruction§1", "wf/Init/set_%_queue_id§2", "wf/Init/set_%_queue_prio§2",
                    "wf/a/", "wf/a/grab_counter§1", "wf/a/go_continue§1§1", "wf/a/thread§1", "wf/a/detach§1",
                    "wf/a/expire_deadline§1", "wf/a/wait§1", "wf/a/add_a counter§1§1", "wf/a/end§1", "wf/a/continue§1",
                    "wf/a/branch§1", "wf/a/branch§2", "wf/a/fork§1",
                    "wf/b/", "wf/b/add_%accum_target§1§1", "wf/b/add_ref§1§1", "wf/b/machine_instruction§1",
                    "wf/b/go_done§1§1", "wf/b/bump§1", "wf/b/add_accum§1§1", "wf/b/go_§1", "wf/b/done§1",
                    "wf/b/machine_instruction§2",
                ], program.ProgramNodes.Keys);
        }
        finally
        {
            // Runs after a failed assertion as well, so the culture doesn't leak into later tests
            // on this thread.
            CultureInfo.CurrentCulture = before;
        }
    }
}

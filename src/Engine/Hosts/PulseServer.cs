using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Asks PulseAudio, by its own library, what SDL takes for granted: that there is a device. Where there is none,
/// not even the server's own silent one, SDL ends the process.</summary>
internal static unsafe partial class PulseServer
{
    private const string Library = "libpulse.so.0";

    /// <summary>A server that isn't there is not begun.</summary>
    private const int WithoutStart = 1;

    /// <summary>States of a connection: this one answers, and from the next on none does.</summary>
    private const int Ready = 4;

    /// <summary>False also where there is no such server, or no such library.</summary>
    public static bool LacksDevices(string program)
    {
        try
        {
            var loop = pa_mainloop_new();
            var connection = pa_context_new(pa_mainloop_get_api(loop), program);
            var lacks = pa_context_connect(connection, 0, WithoutStart, 0) >= 0 && Ask(loop, connection);
            pa_context_disconnect(connection);
            pa_context_unref(connection);
            pa_mainloop_free(loop);
            return lacks;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    private static bool Ask(nint loop, nint connection)
    {
        var (answer, isAsked) = (Answer.None, false);
        while (answer == Answer.None && pa_context_get_state(connection) <= Ready)
        {
            if (!isAsked && pa_context_get_state(connection) == Ready)
            {
                pa_operation_unref(pa_context_get_server_info(connection, &Take, &answer));
                isAsked = true;
            }

            if (pa_mainloop_iterate(loop, 1, 0) < 0)
                break;
        }

        return answer == Answer.Lacking;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Take(nint connection, ServerFacts* facts, Answer* answer) =>
        *answer = facts is not null && (facts->Output == 0 || facts->Input == 0) ? Answer.Lacking : Answer.Complete;

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_iterate(nint loop, int waits, nint result);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string program);

    [LibraryImport(Library)]
    private static partial int pa_context_connect(nint connection, nint server, int flags, nint start);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint connection);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_server_info(
        nint connection, delegate* unmanaged[Cdecl]<nint, ServerFacts*, Answer*, void> take, Answer* answer);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint question);

    private enum Answer
    {
        None,
        Complete,
        Lacking,
    }

    /// <summary>As the server tells them; what is left out is names, versions and a format.</summary>
    [StructLayout(LayoutKind.Explicit)]
    private struct ServerFacts
    {
        [FieldOffset(48)]
        public nint Output;

        [FieldOffset(56)]
        public nint Input;
    }
}

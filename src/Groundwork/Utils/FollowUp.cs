using System.Runtime.CompilerServices;

namespace Groundwork;

/// <summary>
/// Runs what follows a change of the save, such as reports, animations and messages to features. If a step throws, the error is logged and
/// the next steps still run.
/// </summary>
public static class FollowUp
{
    public static void Run(Action step, [CallerMemberName] string caller = "")
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction($"A step after the change of the save fails in {caller}", failure);
        }
    }
}

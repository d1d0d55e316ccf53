/*
 * Extends two controllers with startup members: the timeout is 15 seconds, both tasks are already
 * completed, and each read of FirebaseController creates a new instance.
 */
namespace VevazAzovaz.RemoteConfig
{
    internal static class PendingStartup
    {
        extension(MasterController master)
        {
            public static int MasterInitTimeoutMs() => 15_000;
            public Task ProcessRegularCheck() => Task.CompletedTask;
            public Task ProcessBalanceGroupChange(int oldGroup) => Task.CompletedTask;
        }
        extension(SDKController sdk) { public FirebaseController FirebaseController => new(); }
    }
}

/*
 * Times how long one raise of an event takes to reach 100 listening components, and counts the
 * bytes that 100,000 raises allocate.
 */
using System.Diagnostics;

namespace Workbench;

internal static class EventBusBenchmark
{
    public static void MeasureEventBus()
    {
        const int Raises = 100_000;
        for (var i = 0; i < 100; i++)
            new Node().AddComponent<Listener>();
        // One raise before the timing starts keeps the compilation at the first call out of the
        // result.
        EventBus<BenchmarkEvent>.Raise(default);
        var start = Stopwatch.GetTimestamp();
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Raises; i++)
            EventBus<BenchmarkEvent>.Raise(default);
        var bytes = GC.GetAllocatedBytesForCurrentThread() - allocatedBefore;
        // The time is the average of one raise, but the bytes are the sum of all raises.
        var microseconds = Stopwatch.GetElapsedTime(start).TotalMicroseconds / Raises;
        Console.WriteLine($"an event to 100 receivers: {microseconds:0.00} µs, {bytes} bytes in {Raises} raises");
    }

    private record struct BenchmarkEvent : IBusEvent;

    private sealed class Listener : GameComponent, IEventReceiver<BenchmarkEvent>
    {
        public void OnEvent(BenchmarkEvent ping) { }
    }
}

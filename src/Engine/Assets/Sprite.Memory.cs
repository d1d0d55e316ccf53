using SkiaSharp;

namespace Engine;

// Drawings and their pixels are most of what the game holds in memory. Whatever has not been shown for a while can be made again.
public sealed partial class Sprite
{
    private const long Budget = 48 << 20;
    private const double KeptSeconds = 60;

    private static readonly Lock Gate = new();

    // While several threads make pixels nothing may be let go: one might just be taking up what another finds old.
    private static int _makers;

    private static readonly HashSet<Sprite> Filled = [];

    private readonly Func<string>? _svg;
    private SKPicture? _drawing;
    private long _bytes;
    private double _lastUsed;

    /// <summary>What all drawings and their pixels take.</summary>
    public static long BytesInUse { get; private set; }

    /// <summary>On other cores than the game's.</summary>
    internal static bool IsMaking => Volatile.Read(ref _makers) > 0;

    private SKPicture Drawing
    {
        get
        {
            _lastUsed = Time.RealNow;
            if (_drawing is { } drawing)
                return drawing;
            lock (_svg!)
            {
                _drawing ??= SvgCache.Record(_svg(), _cropped);
                Count();
                return _drawing;
            }
        }
    }

    /// <summary>On all cores; over when the call is.</summary>
    internal static void MakeNow(IEnumerable<(Sprite Sprite, Action Make)> steps)
    {
        Interlocked.Increment(ref _makers);
        Make(steps, Environment.ProcessorCount);
    }

    /// <summary>While the game goes on, which needs some cores for itself. Also in virtual time: whoever looks at a window sees it stall.</summary>
    internal static Task MakeAside(IReadOnlyCollection<(Sprite Sprite, Action Make)> steps)
    {
        Interlocked.Increment(ref _makers);
        return Task.Run(() => Make(steps, Math.Max(1, Environment.ProcessorCount / 2)));
    }

    private static void Make(IEnumerable<(Sprite Sprite, Action Make)> steps, int cores)
    {
        try
        {
            Parallel.ForEach(
                steps.GroupBy(step => step.Sprite, step => step.Make),
                new ParallelOptions { MaxDegreeOfParallelism = cores },
                sharing =>
                {
                    foreach (var make in sharing)
                        make();
                }
            );
        }
        finally
        {
            Interlocked.Decrement(ref _makers);
        }
    }

    private void Count()
    {
        lock (Gate)
        {
            var bytes = (_drawing?.ApproximateBytesUsed ?? 0) + (_image?.Info.BytesSize64 ?? 0);
            BytesInUse += bytes - _bytes;
            _bytes = bytes;
            Filled.Add(this);
        }
    }

    /// <summary>On the game's thread alone, which draws: nothing may vanish under its brush.</summary>
    private static void MakeRoom()
    {
        if (IsMaking || BytesInUse <= Budget)
            return;
        // A later time is from before a restart.
        static bool IsOld(Sprite sprite) => Time.RealNow - sprite._lastUsed is < 0 or > KeptSeconds;

        LetGo(IsOld, Budget * 3 / 4);
    }

    /// <summary>The longest unused first, until no more than that is in use.</summary>
    internal static void LetGo(Predicate<Sprite> mayGo, long enough = 0)
    {
        var old = new List<IDisposable?>();
        lock (Gate)
            foreach (var sprite in Filled.Where(sprite => mayGo(sprite)).OrderBy(sprite => sprite._lastUsed).ToList())
            {
                if (BytesInUse <= enough)
                    break;
                old.AddRange(sprite._image, sprite._drawing);
                (sprite._image, sprite._checked, sprite._drawing) = (null, null, null);
                BytesInUse -= sprite._bytes;
                sprite._bytes = 0;
                Filled.Remove(sprite);
            }
        // Giving so much memory back takes as long as a frame.
        if (old.Count > 0)
            Task.Run(() => old.ForEach(static pixels => pixels?.Dispose()));
    }
}

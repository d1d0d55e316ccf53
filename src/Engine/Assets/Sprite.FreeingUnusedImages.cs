using SkiaSharp;

namespace Engine;

// Frees the drawing commands and rasterized images of sprites that have not been used for a while, because they take most of the game's
// memory.
public sealed partial class Sprite
{
    private const long MaxCachedByteCount = 48 << 20;
    private const double CacheSecondsAfterLastUse = 60;

    private static readonly Lock CacheLock = new();

    // The number of running calls that rasterize sprites. While there are any, no drawing is freed, because their threads may be about to
    // use it.
    private static int _runningRasterJobBatchCount;

    private static readonly HashSet<Sprite> CachedSprites = [];

    private readonly Func<string>? _readSvg;
    private SKPicture? _drawing;
    private long _cachedByteCount;
    private double _lastUsedTime;

    public static long TotalCachedByteCount { get; private set; }

    internal static bool HasRunningRasterJobs => Volatile.Read(ref _runningRasterJobBatchCount) > 0;

    private SKPicture Drawing
    {
        get
        {
            _lastUsedTime = Time.RealSeconds;
            if (_drawing is { } drawing)
                return drawing;
            lock (_readSvg!)
            {
                _drawing ??= SvgCache.GetDrawing(_readSvg(), _isCropped);
                UpdateCachedByteCount();
                return _drawing;
            }
        }
    }

    /// <summary>Runs all jobs on all cores, and returns when they are done.</summary>
    internal static void RunRasterJobs(IEnumerable<(Sprite Sprite, Action Make)> jobs)
    {
        Interlocked.Increment(ref _runningRasterJobBatchCount);
        RunRasterJobsAndDecrementBatchCount(jobs, Environment.ProcessorCount);
    }

    /// <summary>
    /// Runs jobs on half of the cores, because the game needs the others. Unlike BackgroundJobs, this uses other threads even if tests
    /// control the clock, because a visible window would otherwise stall.
    /// </summary>
    internal static Task RunRasterJobsInBackground(IReadOnlyCollection<(Sprite Sprite, Action Make)> jobs)
    {
        Interlocked.Increment(ref _runningRasterJobBatchCount);
        return Task.Run(() => RunRasterJobsAndDecrementBatchCount(jobs, Math.Max(1, Environment.ProcessorCount / 2)));
    }

    private static void RunRasterJobsAndDecrementBatchCount(IEnumerable<(Sprite Sprite, Action Make)> jobs, int coreCount)
    {
        try
        {
            Parallel.ForEach(
                jobs.GroupBy(job => job.Sprite, job => job.Make),
                new ParallelOptions { MaxDegreeOfParallelism = coreCount },
                jobsOfSprite =>
                {
                    foreach (var make in jobsOfSprite)
                        make();
                }
            );
        }
        finally
        {
            Interlocked.Decrement(ref _runningRasterJobBatchCount);
        }
    }

    private void UpdateCachedByteCount()
    {
        lock (CacheLock)
        {
            var bytes = (_drawing?.ApproximateBytesUsed ?? 0) + (_image?.Info.BytesSize64 ?? 0);
            TotalCachedByteCount += bytes - _cachedByteCount;
            _cachedByteCount = bytes;
            CachedSprites.Add(this);
        }
    }

    /// <summary>
    /// Frees old drawings. This is called only on the game's thread, which also draws, so no drawing is freed while it is being drawn.
    /// </summary>
    private static void TrimCache()
    {
        if (HasRunningRasterJobs || TotalCachedByteCount <= MaxCachedByteCount)
            return;
        // A negative difference means that the sprite was last used before a restart of the game, which sets the clock back to 0.
        static bool IsOld(Sprite sprite) => Time.RealSeconds - sprite._lastUsedTime is < 0 or > CacheSecondsAfterLastUse;

        FreeCachedPixels(IsOld, MaxCachedByteCount * 3 / 4);
    }

    /// <summary>Frees the drawings that have not been used for the longest time, until the cache has at most the given size.</summary>
    internal static void FreeCachedPixels(Predicate<Sprite> canFree, long maxRemainingBytes = 0)
    {
        var freedObjects = new List<IDisposable?>();
        lock (CacheLock)
        {
            var candidates = CachedSprites.Where(sprite => canFree(sprite)).OrderBy(sprite => sprite._lastUsedTime).ToList();
            foreach (var sprite in candidates)
            {
                if (TotalCachedByteCount <= maxRemainingBytes)
                    break;
                freedObjects.Add(sprite._image);
                freedObjects.Add(sprite._drawing);
                sprite.RemovePixelsFromCache();
            }
        }
        // Releasing this much memory takes as long as a frame, so another thread does it.
        if (freedObjects.Count > 0)
            Task.Run(() => freedObjects.ForEach(static freed => freed?.Dispose()));
    }

    private void RemovePixelsFromCache()
    {
        _image = null;
        _imageUsedForOpaqueArea = null;
        _drawing = null;
        TotalCachedByteCount -= _cachedByteCount;
        _cachedByteCount = 0;
        CachedSprites.Remove(this);
    }
}

using SkiaSharp;

namespace Engine;

// Drawings and their pixels are most of what the game holds in memory. Whatever has not been shown for a while can be made again.
public sealed partial class Sprite
{
    private const long Budget = 48 << 20;
    private const double KeptSeconds = 60;

    private static readonly Lock Gate = new();
    private static readonly HashSet<Sprite> Filled = [];

    private readonly Func<string>? _svg;
    private SKPicture? _drawing;
    private long _bytes;
    private double _lastUsed;

    /// <summary>What all drawings and their pixels take.</summary>
    public static long BytesInUse { get; private set; }

    /// <summary>While several threads make pixels nothing may be let go: one might just be taking up what another finds old.</summary>
    internal static bool KeepsAll { get; set; }

    private SKPicture Drawing
    {
        get
        {
            _lastUsed = Time.RealNow;
            if (_drawing is { } drawing)
                return drawing;
            lock (_svg!)
            {
                _drawing ??= Drawings.Record(_svg(), _cropped);
                Count();
                return _drawing;
            }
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
        if (KeepsAll || BytesInUse <= Budget)
            return;
        // A later time is from before a restart.
        static bool IsOld(Sprite sprite) => Time.RealNow - sprite._lastUsed is < 0 or > KeptSeconds;

        lock (Gate)
            foreach (var sprite in Filled.Where(IsOld).OrderBy(sprite => sprite._lastUsed).ToList())
            {
                if (BytesInUse <= Budget * 3 / 4)
                    return;
                sprite._image?.Dispose();
                sprite._drawing?.Dispose();
                (sprite._image, sprite._checked, sprite._drawing) = (null, null, null);
                BytesInUse -= sprite._bytes;
                sprite._bytes = 0;
                Filled.Remove(sprite);
            }
    }
}

using System.Collections.Concurrent;

namespace Engine;

/// <summary>Still pictures of figures, such as portraits.</summary>
public static class FigureSnapshots
{
    private static readonly ConcurrentDictionary<string, byte[]> PngsByFile = new();

    /// <summary>
    /// Returns a still picture of a figure. Taking the picture is slow, so it is cached for later starts of the same version. Scripts and
    /// tests take a new picture in each process.
    /// </summary>
    /// <param name="name">A part of the cache key. It must identify everything that changes the picture, except the figure itself.</param>
    public static Sprite GetOrTake(FigureData figure, string name, Func<Sprite> takeSnapshot)
    {
        var file = $"photographs-{App.Version}/" + CacheFiles.ComputeHash($"{figure.ContentHash} {name}");
        if (!App.UsesVirtualTime)
            return ReadFromCache(file) ?? TakeAndCache(file, takeSnapshot);
        var isRecordingCacheFiles = CacheFiles.FilesToAddToBuiltInArchive is not null;
        if (isRecordingCacheFiles)
            return TakeAndCache(file, takeSnapshot);
        var sharedPng = PngsByFile.GetOrAdd(file, _ => takeSnapshot().ToPng());
        return Decode(sharedPng)!;
    }

    private static Sprite? ReadFromCache(string file) => CacheFiles.Read(file) is { } cachedPng ? Decode(cachedPng) : null;

    private static Sprite TakeAndCache(string file, Func<Sprite> takeSnapshot)
    {
        var png = takeSnapshot().ToPng();
        CacheFiles.Write(file, png);
        return Decode(png)!;
    }

    private static Sprite? Decode(byte[] png)
    {
        var snapshot = Sprite.CreateFromPng(png);
        snapshot?.PngBytes = png;
        return snapshot;
    }
}

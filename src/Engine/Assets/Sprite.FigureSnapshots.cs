namespace Engine;

public sealed partial class Sprite
{
    /// <summary>
    /// Returns a still picture of a figure. Taking the picture is slow, so it is cached for later starts of the same version. Scripts and
    /// tests take a new picture in each process.
    /// </summary>
    /// <param name="name">A part of the cache key. It must identify everything that changes the picture, except the figure itself.</param>
    public static Sprite GetFigureSnapshot(FigureData figure, string name, Func<Sprite> takeSnapshot)
    {
        var file = $"photographs-{App.Version}/" + CacheFiles.ComputeHash($"{figure.ContentHash} {name}");
        if (!App.UsesVirtualTime)
            return ReadCachedFigureSnapshot(file) ?? TakeAndCacheFigureSnapshot(file, takeSnapshot);
        var isRecordingCacheFiles = CacheFiles.FilesToAddToBuiltInArchive is not null;
        if (isRecordingCacheFiles)
            return TakeAndCacheFigureSnapshot(file, takeSnapshot);
        var sharedPng = FigureSnapshotsByFile.GetOrAdd(file, _ => takeSnapshot().ToPng());
        return DecodeFigureSnapshot(sharedPng)!;
    }

    private static Sprite? ReadCachedFigureSnapshot(string file) =>
        CacheFiles.Read(file) is { } cachedPng ? DecodeFigureSnapshot(cachedPng) : null;

    private static Sprite TakeAndCacheFigureSnapshot(string file, Func<Sprite> takeSnapshot)
    {
        var png = takeSnapshot().ToPng();
        CacheFiles.Write(file, png);
        return DecodeFigureSnapshot(png)!;
    }

    private static Sprite? DecodeFigureSnapshot(byte[] png)
    {
        var snapshot = CreateFromPng(png);
        snapshot?._pngBytes = png;
        return snapshot;
    }
}

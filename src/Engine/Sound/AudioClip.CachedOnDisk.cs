using System.Runtime.InteropServices;

namespace Engine;

public sealed partial record AudioClip
{
    /// <summary>
    /// Returns a clip from the cache on disk, or generates it, which takes much longer. If <paramref name="sourceText"/> has changed, the
    /// clip is generated again.
    /// </summary>
    /// <param name="sourceText">A text that contains everything on which the samples depend.</param>
    public static AudioClip GetOrCreate(string name, string sourceText, Func<float[]> createSamples)
    {
        if (App.UsesVirtualTime)
            return new AudioClip(name, createSamples());
        var file = $"sounds/{CacheFiles.ComputeHash(name)}";
        var sourceHash = Convert.FromHexString(CacheFiles.ComputeHash(sourceText));
        var cachedSamples = ReadCachedSamples(file, sourceHash);
        if (cachedSamples is not null)
            return new AudioClip(name, cachedSamples);
        var clip = new AudioClip(name, createSamples());
        CacheFiles.Write(file, [.. sourceHash, .. MemoryMarshal.AsBytes(clip.Samples.AsSpan())]);
        return clip;
    }

    private static short[]? ReadCachedSamples(string file, byte[] sourceHash)
    {
        var cachedBytes = CacheFiles.Read(file);
        var isUpToDate = cachedBytes is not null && cachedBytes.AsSpan().StartsWith(sourceHash);
        return isUpToDate ? MemoryMarshal.Cast<byte, short>(cachedBytes.AsSpan(sourceHash.Length)).ToArray() : null;
    }
}

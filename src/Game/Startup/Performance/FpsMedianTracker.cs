namespace RibbonRoom;

/// <summary>Calculates the median frame rate of a period from a histogram of whole frames per second.</summary>
public sealed class FpsMedianTracker
{
    private const int MaxFps = 240;

    private readonly int[] _sampleCountsByFps = new int[MaxFps + 1];
    private int _totalSamples;

    public void AddSample(float fps)
    {
        _sampleCountsByFps[Math.Clamp((int)fps, 0, MaxFps)]++;
        _totalSamples++;
    }

    public float GetMedian()
    {
        var missing = (_totalSamples + 1) / 2;
        for (var fps = 0; fps < MaxFps; fps++)
        {
            missing -= _sampleCountsByFps[fps];
            if (missing <= 0)
                return fps;
        }
        return MaxFps;
    }

    public void Reset()
    {
        Array.Clear(_sampleCountsByFps);
        _totalSamples = 0;
    }
}

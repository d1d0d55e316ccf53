namespace Engine;

/// <summary>A sound as mono samples at <see cref="Audio.SampleRate"/>.</summary>
public sealed partial record AudioClip(string Name, short[] Samples)
{
    internal const float MaxSampleValue = short.MaxValue;

    /// <param name="samples">Samples between -1 and 1.</param>
    public AudioClip(string name, float[] samples)
        : this(name, Array.ConvertAll(samples, sample => (short)MathF.Round(Math.Clamp(sample, -1, 1) * MaxSampleValue))) { }
}

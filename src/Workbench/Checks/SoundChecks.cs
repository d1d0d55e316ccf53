/*
 * Renders the sound recipes to samples and reports what would sound wrong, along with sounds of
 * the enum that have no recipe. FindSoundErrors gathers the recipes and hands each to
 * FindErrorsInSound, which renders it and passes the samples to FindErrorsInSamples. Silence is
 * tested before loudness, treble and clicks, because those measurements mean nothing without a
 * signal.
 */
namespace Workbench;

/// <summary>Renders every sound and checks it for unpleasant effects.</summary>
internal static class SoundChecks
{
    private const float MaxPeakAmplitude = 0.8f;
    private const float MaxTrebleFraction = 0.02f;
    private const float MaxSlopeChangeAtLoopPoint = 0.003f,
        MaxAmplitudeAtStartAndEnd = 0.005f;

    private static readonly int[] CMajorPitches = [0, 2, 4, 5, 7, 9, 11];

    [ContentCheck]
    private static IEnumerable<string> FindSoundErrors()
    {
        var library = SoundDefinitions.Load();
        var missing = Enum.GetValues<SoundController.Sounds>()
            .Select(kind => SoundConfig.GetClipName(kind))
            .Except(library.SoundRecipesByName.Keys);
        // Recipes are rendered in parallel, while AsOrdered keeps the messages in the same order
        // on each run. Event music is added only here, so it is checked but never reported as
        // missing.
        var faults = library
            .SoundRecipesByName.Concat(SoundFileWriter.GetEventMusicRecipes())
            .AsParallel()
            .AsOrdered()
            .SelectMany(entry => FindErrorsInSound(entry.Value, library).Select(fault => $"{entry.Key}: {fault}"));
        return missing.Select(name => $"the sound {name} is missing").Concat(faults).Select(fault => "content/sounds: " + fault);
    }

    public static List<string> FindErrorsInSound(SynthesizedSoundRecipe recipe, SoundDefinitions soundDefinitions)
    {
        try
        {
            // The spread runs the lazy iterator inside the try. Returned unread, it would throw
            // its FormatException in the caller instead.
            return [.. FindErrorsInSamples(recipe, SoundSynthesizer.RenderSound(recipe, soundDefinitions.InstrumentsByName))];
        }
        catch (FormatException mistake)
        {
            return [mistake.Message];
        }
    }

    /// <summary>Returns the share of a sound's energy above about 6 kHz.</summary>
    public static float GetTrebleFraction(float[] samples)
    {
        // A second-order Butterworth filter.
        const float HighPassGain = 0.5416f,
            HighPassFeedback1 = 0.8607f,
            HighPassFeedback2 = -0.3058f;
        var lastTreble = 0f;
        var trebleBeforeLast = 0f;
        var trebleEnergy = 0.0;
        var totalEnergy = 0.0;
        for (var i = 2; i < samples.Length; i++)
        {
            // The second difference is zero for a constant or a straight ramp, so slow movement
            // hardly counts. At the highest frequency it is four times the sample, and the filter
            // brings that back to about 1: 4 * 0.5416 / (1 + 0.8607 + 0.3058).
            var curvature = samples[i] - 2 * samples[i - 1] + samples[i - 2];
            var treble = HighPassGain * curvature + HighPassFeedback1 * lastTreble + HighPassFeedback2 * trebleBeforeLast;
            trebleEnergy += treble * treble;
            totalEnergy += samples[i] * samples[i];
            trebleBeforeLast = lastTreble;
            lastTreble = treble;
        }
        // Without any energy this is 0 / 0, which gives NaN, and NaN is not greater than any
        // limit. Callers must rule out silence first.
        return (float)(trebleEnergy / totalEnergy);
    }

    private static IEnumerable<string> FindErrorsInSamples(SynthesizedSoundRecipe recipe, float[] samples)
    {
        // The remainder drops the octave: 60 and 72 both give 0, which is allowed, while 61 gives
        // 1 and is reported.
        if (new MusicNotationReader(recipe).Notes.Exists(note => !CMajorPitches.Contains(note.Pitch % 12)))
            yield return "a note is not in C major";
        if (recipe.Level is < -12 or > 3)
            yield return $"Level is {recipe.Level}, but must be between -12 and 3";
        // A single NaN or infinite sample also makes the sound count as silent.
        var isAudible =
            Array.Exists(samples, sample => MathF.Abs(sample) > SoundSynthesizer.MaxSilenceAmplitude)
            && Array.TrueForAll(samples, float.IsFinite);
        if (!isAudible)
        {
            yield return "the sound is silent";
            yield break;
        }

        if (Array.Exists(samples, sample => MathF.Abs(sample) > MaxPeakAmplitude))
            yield return $"the sound is so loud that others distort: its peak is {samples.Max(MathF.Abs):0.00}, but must be at most {MaxPeakAmplitude}";
        if (GetTrebleFraction(samples) > MaxTrebleFraction)
            yield return $"the sound is harsh: {GetTrebleFraction(samples):P0} of its energy is treble, but at most {MaxTrebleFraction:P0} is allowed";
        if (recipe.Loop)
        {
            // Compares the last step of the loop with the step back to its start. After 0.010 and
            // 0.012, a first sample of 0.014 gives 0, but 0.020 gives 0.006, which is twice the
            // limit.
            var slopeChange = samples[0] - 2 * samples[^1] + samples[^2];
            if (MathF.Abs(slopeChange) > MaxSlopeChangeAtLoopPoint)
                yield return "the loop clicks where its end meets its start";
        }
        else if (samples[..4].Concat(samples[^4..]).Any(sample => MathF.Abs(sample) > MaxAmplitudeAtStartAndEnd))
            yield return "the sound clicks at its start or end: it must fade in and out";
    }
}

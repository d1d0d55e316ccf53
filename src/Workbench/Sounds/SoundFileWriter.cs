/*
 * Renders sound recipes to samples and stores them as mono 16-bit WAV files, one per sound, with a
 * table of measurements on the console. Run joins the library's recipes with the event music,
 * filters them by the start of their names, and passes each rendered array to WriteWave before it
 * prints that sound's row.
 */
namespace Workbench;

/// <summary>Writes the game's sounds as WAV files, to listen to them or to look at their waveform.</summary>
internal static class SoundFileWriter
{
    [Command(
        "sounds [NAME...] [-o DIR]",
        "Writes sounds as WAV files, and prints their length and loudness.",
        "NAME  Only sounds whose names start with this",
        "-o DIR  The folder to write to; otherwise shots/sounds"
    )]
    public static int Run(CommandArguments arguments)
    {
        var library = SoundDefinitions.Load();
        var folder = Directory.CreateDirectory(arguments.FindOptionValue("-o") ?? "shots/sounds").FullName;
        Console.WriteLine($"{"clip", -36} seconds  peak  loudness  treble");
        foreach (var (name, recipe) in library.SoundRecipesByName.Concat(GetEventMusicRecipes()).Where(IsWanted))
        {
            var samples = SoundSynthesizer.RenderSound(recipe, library.InstrumentsByName);
            // Slashes become dashes, so that a name like a/b gives the file a-b.wav in this folder
            // instead of pointing to a subfolder.
            WriteWave(Path.Combine(folder, name.Replace('/', '-') + ".wav"), samples);
            Console.WriteLine(
                $"{name, -36} {samples.Length / (float)Audio.SampleRate, 7:0.00} {samples.Max(MathF.Abs), 5:0.00} "
                    + $"{SoundLoudness.MeasureDecibels(samples, recipe.Loop), 6:0.0} dB {SoundChecks.GetTrebleFraction(samples), 7:0.0%}"
            );
        }
        return 0;

        bool IsWanted(KeyValuePair<string, SynthesizedSoundRecipe> entry) =>
            arguments.PositionalArguments is [] || arguments.PositionalArguments.Any(entry.Key.StartsWith);
    }

    public static IEnumerable<KeyValuePair<string, SynthesizedSoundRecipe>> GetEventMusicRecipes() =>
        SoundDefinitions.EventMusicNames.Select(place => KeyValuePair.Create(place, SoundDefinitions.ReadEventMusicRecipe(place)!));

    private static void WriteWave(string path, float[] samples)
    {
        const short Pcm = 1,
            Channels = 1,
            BytesPerSample = 2;
        // 36 bytes lie between the RIFF size field and the samples: 4 for WAVE, 8 + 16 for the
        // format chunk and 8 for the data chunk's header. With 1000 samples the size field holds
        // 2036.
        const int FormatBytes = 16,
            BytesBetweenSizeAndSamples = 36;
        using var file = new BinaryWriter(File.Create(path));
        // The u8 literals write bare bytes, whereas a string would get a length prefix. The
        // constants' types set the field widths, so changing a short to an int would shift the
        // rest of the header.
        file.Write("RIFF"u8);
        file.Write(BytesBetweenSizeAndSamples + samples.Length * BytesPerSample);
        file.Write("WAVEfmt "u8);
        file.Write(FormatBytes);
        file.Write(Pcm);
        file.Write(Channels);
        file.Write(Audio.SampleRate);
        file.Write(Audio.SampleRate * BytesPerSample);
        file.Write(BytesPerSample);
        file.Write((short)(8 * BytesPerSample));
        file.Write("data"u8);
        file.Write(samples.Length * BytesPerSample);
        // Clamping comes first because 1.2 * 32767 does not fit in a short. A sample of 0.5
        // becomes 16384, and -1 becomes -32767.
        foreach (var sample in samples)
            file.Write((short)MathF.Round(Math.Clamp(sample, -1, 1) * short.MaxValue));
    }
}

/*
 * Turns the text tracks of a recipe into timed notes, with all the work done in the constructor.
 * The harmony is expanded first, because tracks can name chord tones by number and these are
 * looked up by bar. Each track is then read word by word, and a step counter gives each note its
 * start. The tracks append to one shared list, so notes are grouped by track and not sorted by
 * time.
 */
namespace Groundwork;

/// <summary>
/// A note of a sound recipe. The pitch is in semitones, and 69 is the note A4. The start and the length are in steps, the recipe's unit of
/// time.
/// </summary>
public readonly record struct MusicNote(string Instrument, int Pitch, int StartInTimeSteps, int LengthInTimeSteps, float VolumeFactor);

/// <summary>Reads the tracks of a recipe. Errors in the notation cause a <see cref="FormatException"/> that describes them.</summary>
public sealed class MusicNotationReader
{
    private const float SoftNoteVolumeFactor = 0.6f;
    private const int MaxPhraseNesting = 8;
    private const string BarLineSymbol = "|",
        HoldNoteSymbol = "-",
        RestSymbol = ".";

    private readonly SynthesizedSoundRecipe _recipe;
    private readonly string[] _chordsByBar;

    public MusicNotationReader(SynthesizedSoundRecipe recipe)
    {
        _recipe = recipe;
        // Must be filled before the tracks are read. An entry's position is its bar, so "C*2 G"
        // covers three bars.
        _chordsByBar = [.. ExpandPhrasesAndRepetitions(recipe.Harmony)];
        var lengths = Array.ConvertAll(recipe.Tracks, ReadTrackAndCountSteps);
        // Checked before Max, which would throw a different exception for an empty array.
        if (lengths is [])
            throw new FormatException("there are no tracks");
        LengthInTimeSteps = lengths.Max();
        // A loop needs tracks of equal length to repeat together; otherwise shorter tracks just
        // end early.
        if (recipe.Loop && lengths.Min() != LengthInTimeSteps)
            throw new FormatException($"the tracks differ in length: {string.Join(", ", lengths)}");
    }

    public List<MusicNote> Notes { get; } = [];
    public int LengthInTimeSteps { get; }

    private int ReadTrackAndCountSteps(string track)
    {
        if (track.Split(':') is not [var head, var notes] || SplitIntoWords(head) is not [var instrument, var gain])
            throw new FormatException($"'{track}' must have the form 'instrument gain: notes'");

        var step = 0;
        // Counts the notes at the end of the list that a hold lengthens. It starts at zero, so a
        // leading hold can't reach into the previous track.
        var soundingNoteCount = 0;
        foreach (var word in ExpandPhrasesAndRepetitions(notes))
        {
            if (word == BarLineSymbol)
            {
                ThrowIfBarIsNotFull(step, instrument);
                continue;
            }

            if (word == HoldNoteSymbol)
                ExtendLastNotesByOneStep(soundingNoteCount);
            else if (word == RestSymbol)
                soundingNoteCount = 0;
            else
                soundingNoteCount = AddChordAndCountNotes(word, instrument, float.Parse(gain), step);
            step++;
        }
        return step;
    }

    private void ThrowIfBarIsNotFull(int step, string instrument)
    {
        // With 8 steps to a bar, a bar line at step 12 leaves a remainder of 4 and reports bar 2.
        if (step % _recipe.Bar != 0)
            throw new FormatException($"bar {step / _recipe.Bar + 1} of the {instrument} is not full");
    }

    private void ExtendLastNotesByOneStep(int noteCount)
    {
        for (var i = Notes.Count - noteCount; i < Notes.Count; i++)
            Notes[i] = Notes[i] with { LengthInTimeSteps = Notes[i].LengthInTimeSteps + 1 };
    }

    private int AddChordAndCountNotes(string chord, string instrument, float gain, int step)
    {
        // The mark applies to the whole word: "C4+E4?" softens both notes, and a gain of 0.5
        // becomes 0.3.
        var noteGain = gain * (chord.EndsWith('?') ? SoftNoteVolumeFactor : 1);
        var noteNames = chord.TrimEnd('?').Split('+');
        foreach (var name in noteNames)
        {
            var pitch = GetNotePitch(name, step) + _recipe.Transpose;
            Notes.Add(new MusicNote(instrument, pitch, step, 1, noteGain));
        }
        return noteNames.Length;
    }

    private IEnumerable<string> ExpandPhrasesAndRepetitions(string text, int depth = 0) =>
        SplitIntoWords(text).SelectMany(word => ExpandPhraseOrRepetition(word, depth));

    private IEnumerable<string> ExpandPhraseOrRepetition(string word, int depth)
    {
        // Tested before the phrase sign, since "$a*3" has both. It yields "$a" three times, each
        // expanded again at the same depth.
        if (word.Split('*') is [var repeated, var times])
            return Enumerable.Repeat(repeated, int.Parse(times)).SelectMany(each => ExpandPhrasesAndRepetitions(each, depth));
        if (!word.StartsWith('$'))
            return [word];
        var name = word[1..];
        // Stops endless recursion. Depth starts at 0, so nine nested phrases pass and a tenth
        // fails, even without a cycle.
        if (depth > MaxPhraseNesting)
            throw new FormatException($"the phrase '{name}' contains itself");
        var phrase = _recipe.Phrases.GetValueOrDefault(name) ?? throw new FormatException($"there is no phrase '{name}'");
        return ExpandPhrasesAndRepetitions(phrase, depth + 1);
    }

    /// <summary>
    /// A letter's index in the string is its semitone above C, with spaces for the sharps: "A4"
    /// gives 9 + 12 * 5 = 69. "C#4" is read as "C4" plus 1. A single digit is first replaced by the
    /// name of that chord tone.
    /// </summary>
    private int GetNotePitch(string name, int step) =>
        name switch
        {
            [>= '1' and <= '9' and var tone] => GetNotePitch(GetChordNoteName(tone - '1', step), step),
            [>= 'A' and <= 'G' and var letter, >= '0' and <= '8' and var octave] => "C D EF G A B".IndexOf(letter)
                + 12 * (octave - '0' + 1),
            [var letter, '#', var octave] => GetNotePitch($"{letter}{octave}", step) + 1,
            _ => throw new FormatException($"'{name}' is not a note"),
        };

    private string GetChordNoteName(int noteIndex, int step)
    {
        var (bar, within) = Math.DivRem(step, _recipe.Bar);
        if (bar >= _chordsByBar.Length)
            throw new FormatException($"bar {bar + 1} has no chord");
        var chords = _chordsByBar[bar].Split(',');
        // Chords separated by commas share the bar: with "C,G" and 8 steps, steps 0 to 3 use C and
        // steps 4 to 7 use G.
        var chord = chords[within * chords.Length / _recipe.Bar];
        return SplitIntoWords(_recipe.Chords.GetValueOrDefault(chord, "")).ElementAtOrDefault(noteIndex)
            ?? throw new FormatException($"the chord '{chord}' has no tone {noteIndex + 1}");
    }

    private static string[] SplitIntoWords(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

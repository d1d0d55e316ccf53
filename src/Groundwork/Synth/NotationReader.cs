/*
 * Converts the tracks of a recipe to a list of notes while the object is constructed. Words pass
 * through a recursive expansion of phrases and repetitions, then either advance time, lengthen
 * sounding notes or add new ones. Chord tones depend on the step at which they occur, so the
 * harmony has to be ready before the first track is read. Expansion is lazy, so an error in a
 * phrase appears only when reading reaches it.
 */
namespace Groundwork;

/// <summary>A note of a recipe. The pitch is in semitones, and A4 is 69. Start and length are in steps.</summary>
public readonly record struct ScoreNote(string Instrument, int Pitch, int StartStep, int StepCount, float Gain);

/// <summary>Reads the tracks of a recipe. Errors in the notation cause a <see cref="FormatException"/> that describes them.</summary>
public sealed class NotationReader
{
    private const float SoftNoteGain = 0.6f;
    private const int MaxPhraseDepth = 8;
    private const string BarLine = "|",
        Hold = "-",
        Rest = ".";

    private readonly SoundRecipe _recipe;
    private readonly string[] _harmony;

    public NotationReader(SoundRecipe recipe)
    {
        _recipe = recipe;
        _harmony = [.. ExpandWords(recipe.Harmony)];
        // Reading a track also appends to the notes, so their order follows the order of the
        // tracks.
        var lengths = Array.ConvertAll(recipe.Tracks, ReadTrack);
        if (lengths is [])
            throw new FormatException("there are no tracks");
        StepCount = lengths.Max();
        if (recipe.Loop && lengths.Min() != StepCount)
            throw new FormatException($"the tracks differ in length: {string.Join(", ", lengths)}");
    }

    public List<ScoreNote> Notes { get; } = [];
    public int StepCount { get; }

    private int ReadTrack(string track)
    {
        // Requires exactly one colon, and exactly two words before it. The gain is parsed only
        // when a note is added.
        if (track.Split(':') is not [var head, var notes] || SplitWords(head) is not [var instrument, var gain])
            throw new FormatException($"'{track}' must have the form 'instrument gain: notes'");

        var step = 0;
        // Notes from this index on are still sounding. Starting at the end of the list protects
        // the notes of earlier tracks from a leading hold.
        var firstSoundingNote = Notes.Count;
        foreach (var word in ExpandWords(notes))
        {
            if (word == BarLine)
            {
                // A bar line takes no step itself; it only checks that the steps so far fill whole
                // bars.
                if (step % _recipe.Bar != 0)
                    throw new FormatException($"bar {step / _recipe.Bar + 1} of the {instrument} is not full");
                continue;
            }

            if (word == Hold)
            {
                // The notes are immutable values, so each is replaced by a longer copy. After a
                // rest the range is empty, and a hold only passes time.
                for (var i = firstSoundingNote; i < Notes.Count; i++)
                    Notes[i] = Notes[i] with { StepCount = Notes[i].StepCount + 1 };
            }
            else
            {
                // Set before the notes are added, so that a following hold lengthens the whole
                // chord. For a rest, this ends the sounding notes.
                firstSoundingNote = Notes.Count;
                if (word != Rest)
                    AddNotes(word, instrument, float.Parse(gain), step);
            }
            step++;
        }
        return step;
    }

    private void AddNotes(string word, string instrument, float gain, int step)
    {
        var noteGain = gain * (word.EndsWith('?') ? SoftNoteGain : 1);
        foreach (var name in word.TrimEnd('?').Split('+'))
        {
            var pitch = GetPitch(name, step) + _recipe.Transpose;
            Notes.Add(new ScoreNote(instrument, pitch, step, 1, noteGain));
        }
    }

    private IEnumerable<string> ExpandWords(string text, int depth = 0) => SplitWords(text).SelectMany(word => ExpandWord(word, depth));

    private IEnumerable<string> ExpandWord(string word, int depth)
    {
        // A count of 0 removes the word. The depth stays the same, because only entering a phrase
        // can lead to a cycle.
        if (word.Split('*') is [var repeated, var times])
            return Enumerable.Repeat(repeated, int.Parse(times)).SelectMany(each => ExpandWords(each, depth));
        if (!word.StartsWith('$'))
            return [word];
        var name = word[1..];
        if (depth > MaxPhraseDepth)
            throw new FormatException($"the phrase '{name}' contains itself");
        var phrase = _recipe.Phrases.GetValueOrDefault(name) ?? throw new FormatException($"there is no phrase '{name}'");
        return ExpandWords(phrase, depth + 1);
    }

    /// <summary>
    /// Sharps and chord tones call this method again with a simpler name. "1" in a bar whose chord
    /// starts with "C3" becomes 0 + 12 * 4 = 48, before the recipe's transposition.
    /// </summary>
    private int GetPitch(string name, int step) =>
        name switch
        {
            [>= '1' and <= '9' and var tone] => GetPitch(GetChordTone(tone - '1', step), step),
            [>= 'A' and <= 'G' and var letter, >= '0' and <= '8' and var octave] => "C D EF G A B".IndexOf(letter)
                + 12 * (octave - '0' + 1),
            [var letter, '#', var octave] => GetPitch($"{letter}{octave}", step) + 1,
            _ => throw new FormatException($"'{name}' is not a note"),
        };

    private string GetChordTone(int index, int step)
    {
        // With 8 steps to a bar, step 13 is step 5 of the bar with index 1.
        var (bar, within) = Math.DivRem(step, _recipe.Bar);
        if (bar >= _harmony.Length)
            throw new FormatException($"bar {bar + 1} has no chord");
        var chords = _harmony[bar].Split(',');
        // The integer division spreads the chords over the bar: three chords in 8 steps get 3, 3
        // and 2 steps. The index stays in range because the step within the bar is less than its
        // length.
        var chord = chords[within * chords.Length / _recipe.Bar];
        // An unknown chord counts as one without tones, so it ends in the same error as a tone
        // number that is too high.
        return SplitWords(_recipe.Chords.GetValueOrDefault(chord, "")).ElementAtOrDefault(index)
            ?? throw new FormatException($"the chord '{chord}' has no tone {index + 1}");
    }

    private static string[] SplitWords(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

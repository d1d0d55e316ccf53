/*
 * Plays through the game while a Diary listens, and compares what it has written with the text
 * kept under the same name. EachPassage follows a script and makes an entry after each part that
 * has a heading. EachPopup opens each popup of a tour twice, in full first and then only by what
 * differs.
 */
using Tests.PopupsTests;

namespace Tests.DiariesTests;

/// <summary>Passages that go as they did when somebody last read their diary.</summary>
public sealed partial class DiaryTests
{
    /// <summary>The scripts beside this file; each heading in them makes an entry.</summary>
    public static TheoryData<string> Passages =>
        [.. Directory.EnumerateFiles(Folder, "*.play").Select(file => Path.GetFileNameWithoutExtension(file)).Order()];

    private static string Folder => Path.Combine(AppContext.BaseDirectory, "Diaries");

    [Theory]
    [NeedsFonts]
    [MemberData(nameof(Passages))]
    public void EachPassage(string name)
    {
        using var game = new HeadlessGame();
        game.StartReportJournal();
        var script = new GameScript(game, TextWriter.Null);
        Diary? diary = null;
        // What stands before the first heading is played before there is a diary, and so leaves no
        // trace of its own in it.
        foreach (var part in File.ReadAllText(Path.Combine(Folder, $"{name}.play")).Split("\n# "))
        {
            // A part "Shop\ntap 3,4" gives the heading "Shop" and plays the rest. A heading needs
            // a line break after it, as the slice would otherwise start at -1 and throw.
            var (heading, lines) = diary is null ? ("", part) : (part.Split('\n')[0], part[part.IndexOf('\n')..]);
            script.Play(lines);
            diary ??= new(game, hasItems: true);
            if (heading != "")
                diary.Write(heading);
        }
        diary!.Compare(name);
    }

    [Theory]
    [NeedsFonts]
    [InlineData("home")]
    [InlineData("board")]
    public void EachPopup(string place)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartReportJournal();
        var tour = game.ArriveForTour(place);
        var diary = new Diary(game);
        // The place itself comes first, so that what has happened up to here is not told in the
        // entry of the first popup.
        diary.Write(place);
        foreach (var (name, open) in tour)
        {
            Visit(() => diary.Write(name));
            // Nothing of the first visit is left over.
            Visit(() =>
            {
                diary.WriteChanges($"{name} again");
                // News wait until she is free: some popups lead back to another first.
                PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "news"));
                // The notice is queued before the popup is closed, so the note tells what comes up
                // once Escape has done its work.
                game.PressKey(Key.Escape);
                game.RunFor(1.5f);
                diary.Note($"then comes {game.PopupName}");
                // A notice that is still waiting would otherwise come up during a later visit.
                PopupManager.RemoveFromQueue<NoticePopup>();
            });

            void Visit(Action look)
            {
                // Taken before the popup opens and again after the sweep, so that a counter left
                // on another layer or order fails under the name of the popup that moved it.
                var counters = OrderOfCounters();
                open();
                game.RunFor(2.5f);
                look();
                HastyHandsTests.Sweep(game, place);
                // Some lift a counter above themselves.
                Assert.True(counters == OrderOfCounters(), $"{name} leaves a counter above what comes later");
            }
        }
        diary.Compare($"popups at {place}");

        static string OrderOfCounters() =>
            string.Join(
                ' ',
                TopBarController
                    .CurrentTopBar!.Node.GetComponentsInChildren<Sorting>()
                    .Select(part => part.Enabled ? $"{part.Node.Name}:{part.Layer}:{part.Order}" : "")
            );
    }
}

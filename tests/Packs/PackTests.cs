/*
 * Takes packs through their whole life on the player's side: a catalog update, a download,
 * mounting and a new start of the process, against a web server on this machine. The constructor
 * publishes the pack "party" with a note and a picture and opens Packs, which knows no catalog
 * yet. A test then calls Refresh for the catalog, Fetch for the files of "party" and Reopen to see
 * what the disk has kept. Faults come from the host's Spoil, from a host that is turned off or
 * from files changed in the data folder.
 */
using System.Text;

namespace Tests.PacksTests;

/// <summary>From a web server to a file that the game reads, and all that can go wrong on the way.</summary>
public sealed class PackTests : IDisposable
{
    /// <summary>
    /// Both are names as the game asks for them. In a pack, the note lies under "content/", and the
    /// picture under "art/" with the ending ".svg".
    /// </summary>
    private const string Note = "events/note.json",
        Picture = "events/party/cake";

    /// <summary>
    /// A drawing that the game can read, so the picture of "party" passes its check. Tests compare
    /// Svg.Length with sizes in bytes, which holds only while the drawing has one byte per
    /// character.
    /// </summary>
    private static readonly string Svg = File.ReadAllText(Sprite.FindPath("coin")!);

    private readonly PackHost _host = new();
    private readonly HeadlessEngine _bench = new();

    public PackTests()
    {
        _host.Put("party", "content/" + Note, "\"first\"").Put("party", $"art/{Picture}.svg", Svg).Publish();
        Open();
    }

    public void Dispose()
    {
        _bench.Dispose();
        _host.Dispose();
    }

    [Theory]
    [InlineData("", "https://new.example", "https://new.example")]
    [InlineData("https://packs.", "https://new.", "https://new.example/v1")]
    [InlineData("https://other.", "https://new.", "https://packs.example/v1")]
    [InlineData("https://packs.", "", "https://packs.example/v1")]
    public void A_part_of_the_hosts_address_can_be_replaced(string usual, string replacement, string address)
    {
        Settings.Overrides["AddressableCdnHost"] = "https://packs.example/v1";
        ContentHost.ReplaceUrl(usual, replacement);
        Assert.Equal(address, ContentHost.Url);
    }

    /// <summary>
    /// "[7]" is valid JSON, so a reader that checked only the syntax would let it through. The
    /// first folder of the path picks the reader, and the reader has to tell by the rest of the
    /// path which form the file must have.
    /// </summary>
    [Theory]
    [InlineData("challenge/spring-items.json")]
    [InlineData("challenge/concepts.json")]
    [InlineData("challenge/spring.json")]
    [InlineData("events/7/items.json")]
    [InlineData("events/7/tune.json")]
    [InlineData("events/10000/event.json")]
    [InlineData("makeover/wardrobe.json")]
    public void A_file_is_tried_as_what_the_game_takes_it_for(string path) =>
        Assert.ThrowsAny<Exception>(() => GameBoot.PackFileReadersByFolder[path.Split('/')[0]](path, "[7]"));

    [Fact]
    public void A_label_is_mounted_as_soon_as_it_is_whole_and_is_still_there_without_the_host()
    {
        // Kept to show later that mounting replaces a sprite that was already handed out under
        // this name.
        var standIn = Sprite.Get(Picture);
        Assert.Equal("gift", FigureData.Get(Picture).ArtName);
        Assert.Null(Assets.ReadTextOrNull(Note));
        // Without a catalog nothing is known to be missing, so 0 does not mean here that the pack
        // has arrived.
        Assert.Equal(0, Packs.GetMissingBytes("party"));

        Assert.True(Refresh());
        // The note has 7 bytes: five letters and two quotation marks.
        Assert.Equal(Svg.Length + 7, Packs.GetMissingBytes("party"));
        Assert.True(Fetch());
        Assert.Equal("\"first\"", Assets.ReadText(Note));
        // The list joins the note from the pack with shared.json, which comes with the game.
        Assert.All([Note, "events/shared.json"], name => Assert.Contains(name, Assets.ListFiles("events", "*.json")));
        Assert.NotSame(standIn, Sprite.Get(Picture));
        Assert.Equal(Picture, FigureData.Get(Picture).ArtName);

        _host.TurnOff();
        // The host is off by now, so the note can only come from what the first run stored on
        // disk.
        Reopen();
        Assert.Equal("\"first\"", Assets.ReadText(Note));
        Assert.False(Refresh());
        Assert.Equal(0, Packs.GetMissingBytes("party"));
    }

    [Theory]
    [InlineData("wrong hash")]
    [InlineData("cut file")]
    [InlineData("no answer")]
    [InlineData("full disk")]
    public void What_does_not_come_as_promised_is_not_mounted_and_comes_later(string fault)
    {
        // The host is asked for files by the hash of their bytes, so this name singles out the
        // picture. The note arrives unharmed in each case.
        Refresh();
        var lastFile = Packs.GetHash(Encoding.UTF8.GetBytes(Svg));
        // Reversed bytes keep their number, so only the hash gives them away. The cut file lacks
        // its last 9 bytes, and null breaks the line. For the full disk the answer is good and the
        // writing fails.
        _host.Spoil = (name, bytes) =>
            name != lastFile ? bytes
            : fault == "wrong hash" ? [.. bytes.Reverse()]
            : fault == "cut file" ? bytes[..^9]
            : fault == "no answer" ? null
            : bytes;
        // A folder in the place of the file stands in for a disk that takes nothing.
        var obstacle = DataFiles.GetPath($"packs/{lastFile}.new");
        if (fault == "full disk")
            Directory.CreateDirectory(obstacle);

        // One bad file keeps the whole pack out, the good note included.
        Assert.False(Fetch());
        Assert.Null(Assets.ReadTextOrNull(Note));
        Assert.False(Packs.IsAvailable("party"));
        Assert.StartsWith(
            $"Warning: art/{Picture}.svg ",
            Assert.Single(_bench.LogMessages, message => message.Contains("cannot be downloaded"))
        );

        _host.Spoil = (_, bytes) => bytes;
        if (fault == "full disk")
            Directory.Delete(obstacle);
        Reopen();
        Assert.Null(Assets.ReadTextOrNull(Note));
        Refresh();
        // Cleared after the catalog was asked for, so only files count below: the picture alone if
        // the note was kept, both after a full disk.
        _host.Asked.Clear();
        Assert.True(Fetch());
        // On a full disk nothing stays, for the save needs the room.
        Assert.Equal(fault == "full disk" ? 2 : 1, _host.Asked.Count);
        Assert.Contains(lastFile, _host.Asked);
        Assert.True(Assets.Exists(Note));
    }

    [Theory]
    [InlineData("<html>Sign in to the hotel's network</html>")]
    [InlineData("null")]
    [InlineData("{ \"party\": null }")]
    [InlineData("{ \"party\": [{ \"Path\": \"content/events/a.json\", \"Size\": 1, \"Hash\": \"../../store.json\" }] }")]
    [InlineData("{ \"party\": [{ \"Path\": \"content/events/a.json\", \"Size\": 1, \"Hash\": \"abc\" }] }")]
    [InlineData("{ \"party\": [{ \"Path\": \"content/events/a.json\", \"Size\": 1, \"Hash\": \"FOLDERS\" }] }")]
    [InlineData("{ \"party\": [{ \"Path\": \"content/events/\\u0000.json\", \"Size\": 1, \"Hash\": \"HASH\" }] }")]
    [InlineData("{ \"party\": [{ \"Path\": \"content/events/a.json\", \"Size\": 9000000000000000000, \"Hash\": \"HASH\" }] }")]
    public void A_catalog_that_is_none_leaves_the_last_good_one(string answer)
    {
        // This good catalog is the one that has to survive the bad answer.
        Refresh();
        // Both texts have 64 characters. In the rows with HASH the hash is well formed, so the
        // path or the size must be what is refused. FOLDERS becomes "../a" 16 times, which has the
        // right length but would lead out of the folder.
        answer = answer.Replace("HASH", new string('a', 64)).Replace("FOLDERS", string.Concat(Enumerable.Repeat("../a", 16)));
        _host.Spoil = (name, bytes) => name == "catalog" ? Encoding.UTF8.GetBytes(answer) : bytes;
        Assert.False(Refresh());
        Assert.True(Fetch());
        Assert.True(Assets.Exists(Note));
    }

    [Theory]
    [InlineData("art/../content/settings.svg")]
    [InlineData("content/events/../../settings.json")]
    [InlineData("content/views/shop/ShopPopup.xml")]
    [InlineData("content/settings.json")]
    [InlineData("content/defaults/default_offers.json")]
    [InlineData("content/service/default/qr_offers.json")]
    public void A_pack_that_brings_more_than_it_may_is_refused_whole(string path)
    {
        Assert.False(Packs.CanContain(path));
        // The file system would resolve the dots when the file is put on the desk, and a plain
        // path would be published. These rows can therefore only be asked about directly.
        if (path.Contains(".."))
            return;
        _host.Put("party", path, "{}").Publish();
        Refresh();
        // The download succeeds all the same. The refusal shows in the harmless note, which is not
        // mounted either.
        Assert.True(Fetch());
        Assert.False(Assets.Exists(Note));
    }

    [Theory]
    [InlineData("content/texts/en/slip.json", "{ \"key_slip\": \"x\",")]
    [InlineData("content/texts/en/slip.json", "[1]")]
    [InlineData("content/events/10300/event.json", "{ \"NoSuchMember\": 1 }")]
    [InlineData("content/events/10300/board.json", "[]")]
    [InlineData("content/figures/hat.json", "{ \"clips\": { \"wave\": { \"what\": 1 } } }")]
    [InlineData("content/albums/tea.json", "")]
    [InlineData("art/events/party/hat.svg", "<svg viewBox='0 0 9 9'><path")]
    [InlineData("art/events/party/hat.svg", "<svg/>")]
    [InlineData("art/events/party/hat.svg", "<view viewBox='0 0 9 9'/>")]
    public void A_pack_with_a_file_that_cannot_be_read_is_left_out_until_it_is_mended(string path, string text)
    {
        // The pack "other" is sound and shows that a bad pack keeps out only itself.
        _host.Put("party", path, text).Put("other", "content/events/other.json", "1").Publish();
        // The second round follows a restart, so the bad pack must also stay out when its files
        // are already on disk.
        for (var start = 0; start < 2; start++, Reopen())
        {
            Refresh();
            Assert.True(_bench.RunUntilCompleted(Packs.Download(["party", "other"])));
            Assert.False(Assets.Exists(Note));
            Assert.True(Assets.Exists("events/other.json"));
            // Nobody is kept waiting for what will not come.
            Assert.True(Packs.IsAvailable("party"));
        }

        _host.Take("party", path).Publish();
        Refresh();
        Assert.True(Fetch());
        Assert.True(Assets.Exists(Note));
    }

    /// <summary>She would wait for the end of each file's time before she is told.</summary>
    [Fact]
    public void WhereTheLineHasBrokenTheOtherFilesAreNotEvenAskedFor()
    {
        // Each file has its own number as text and so its own hash. Equal files would be fetched
        // as one and spoil the counts below.
        for (var file = 0; file < 20; file++)
            _host.Put("large", $"content/events/{file}.json", $"{file}");
        _host.Publish();
        Refresh();
        _host.Spoil = (_, _) => null;
        _host.Asked.Clear();
        Assert.False(_bench.RunUntilCompleted(Packs.Download(["large"])));
        // A few are on their way at the same time.
        Assert.InRange(_host.Asked.Distinct().Count(), 1, 10);

        _host.Spoil = (_, bytes) => bytes;
        List<float> shares = [];
        Assert.True(_bench.RunUntilCompleted(Packs.Download(["large"], shares.Add)));
        // There is one report for each file, and the last one says that all is done.
        Assert.Equal((20, 1), (shares.Count, shares[^1]));
        // A list that equals its sorted self never goes down, so a progress bar would not jump
        // back.
        Assert.Equal(shares.Order(), shares);
    }

    /// <summary>As when a popup asks for what the game already fetches beside the play.</summary>
    [Fact]
    public void WhatIsOnItsWayIsNotFetchedTwice()
    {
        Refresh();
        _host.Asked.Clear();
        // Both downloads start before either is awaited, so the second finds the first under way.
        // The two requests are one for the note and one for the picture.
        Assert.Equal([true, true], _bench.RunUntilCompleted(Task.WhenAll(Packs.Download(["party"]), Packs.Download(["party"]))));
        Assert.Equal(2, _host.Asked.Count);
    }

    [Fact]
    public void ALargeFileHasTheTimeThatItTakesOnASlowLine()
    {
        var song = $"\"{new string('a', 600_000)}\"";
        _host.Put("song", "content/events/song.json", song).Publish();
        Refresh();
        // Set up after Refresh, so the catalog still comes from the real server. From here on the
        // right bytes take 20 seconds, and the download fails if a file of this size is given
        // less.
        Http.AddLocalServer(_host.Address, _ => new(200, song) { DelaySeconds = 20 });
        Assert.True(_bench.RunUntilCompleted(Packs.Download(["song"])));
    }

    /// <summary>Otherwise it would be gone at the next start, with an event under way.</summary>
    [Fact]
    public void APackThatCannotBeRememberedDoesNotPlayYet()
    {
        Refresh();
        // This file lists the mounted packs. While it is held, it cannot be written, though the
        // pack's own files can.
        DataFiles.IsHeldByOtherProgram = name => name == $"packs/{App.Version}.json";
        Fetch();
        Assert.Equal((false, false), (Assets.Exists(Note), Packs.IsAvailable("party")));
        DataFiles.IsHeldByOtherProgram = null;
        Assert.True(Fetch());
        Assert.True(Assets.Exists(Note));
    }

    [Fact]
    public void A_file_that_the_disk_has_spoilt_is_fetched_again()
    {
        Refresh();
        Fetch();
        var stored = DataFiles.GetPath($"packs/{Packs.GetHash("\"first\""u8.ToArray())}");
        // The file is named by its hash and keeps its length of 7 bytes, so a look at name and
        // size would not find the damage.
        File.WriteAllBytes(stored, new byte[7]);
        Reopen();
        Assert.False(Assets.Exists(Note));
        Assert.False(Packs.IsAvailable("party"));
        Refresh();
        Assert.True(Fetch());
        Assert.Equal("\"first\"", Assets.ReadText(Note));
    }

    /// <summary>
    /// The first three rows are valid JSON with a null where a file, a list or the whole table
    /// belongs. The last one has a hash that leads out of the folder.
    /// </summary>
    [Theory]
    [InlineData("""{"Served":{"party":[null]}}""")]
    [InlineData("""{"Served":{"party":null}}""")]
    [InlineData("""{"Served":null}""")]
    [InlineData("""{"Served":{"party":[{"Path":"content/events/note.json","Size":7,"Hash":"../../store.json"}]}}""")]
    public void A_spoilt_list_counts_as_none(string list)
    {
        DataFiles.WriteText($"packs/{App.Version}.json", list);
        Reopen();
        Assert.False(Assets.Exists(Note));
        Refresh();
        Assert.True(Fetch());
    }

    [Fact]
    public void An_update_of_files_in_play_waits_for_the_next_start_and_one_that_only_adds_does_not()
    {
        Refresh();
        Fetch();
        // From here on a file in play must keep its content until the next start. New names may
        // still be added.
        Packs.AreActiveFilesFrozen = true;
        _host.Put("party", "content/events/more.json", "1").Publish();
        Refresh();
        Assert.True(Fetch());
        Assert.True(Assets.Exists("events/more.json"));
        // What comes with the game is in play as well.
        var gem = Sprite.FindPath("gem");
        // The gem gets the same drawing as the picture of "party". Both have one hash and share
        // one stored file, which the count at the end relies on.
        _host.Put("jewels", "art/ui/gem.svg", Svg).Publish();
        Refresh();
        Assert.True(_bench.RunUntilCompleted(Packs.Download(["jewels"])));
        Assert.Equal(gem, Sprite.FindPath("gem"));
        // Taking a file away is a change to what is in play too, so it waits as well.
        _host.Take("party", "content/events/more.json").Publish();
        Refresh();
        Assert.True(Fetch());
        Assert.True(Assets.Exists("events/more.json"));

        _host.Put("party", "content/" + Note, "\"second\"").Publish();
        Refresh();
        // True means that the new files are here, not that they play: the old note is still read
        // until Reopen.
        Assert.True(Fetch());
        Assert.Equal("\"first\"", Assets.ReadText(Note));
        Reopen();
        Assert.Equal("\"second\"", Assets.ReadText(Note));
        Assert.NotEqual(gem, Sprite.FindPath("gem"));
        Assert.False(Assets.Exists("events/more.json"));
        // One for each file, and the list: what was replaced is gone.
        Assert.Equal(3, Directory.GetFiles(DataFiles.GetPath("packs")).Length);
    }

    [Fact]
    public void An_update_that_cannot_be_had_leaves_the_version_of_before()
    {
        Refresh();
        Fetch();
        const string Second = "\"second\"";
        _host.Put("party", "content/" + Note, Second).Put("party", "content/events/more.json", "1").Publish();
        Refresh();
        var lost = Packs.GetHash(Encoding.UTF8.GetBytes(Second));
        // Only the new note is lost. The file more.json arrives and is kept, so after the restart
        // just the 8 bytes of the note are missing.
        _host.Spoil = (name, bytes) => name == lost ? null : bytes;
        Assert.False(Fetch());
        Assert.True(Packs.IsAvailable("party"));
        Reopen();
        Assert.Equal("\"first\"", Assets.ReadText(Note));
        // The next start knows, also without the host, what is still to come, and keeps what has come of it.
        Assert.Equal(Second.Length, Packs.GetMissingBytes("party"));
    }

    [Fact]
    public void After_an_update_of_the_game_the_last_packs_play_until_its_own_catalog_decides_and_nothing_is_fetched_twice()
    {
        _host.Put("old", "content/events/old.json", "1").Publish();
        Refresh();
        Fetch();
        Assert.True(_bench.RunUntilCompleted(Packs.Download(["old"])));
        // Under another version's name the list is no longer that of the running game, while the
        // stored files stay where they are.
        File.Move(DataFiles.GetPath($"packs/{App.Version}.json"), DataFiles.GetPath("packs/0.10.0.json"));
        // She has had it for long, and each version has left its list.
        DataFiles.WriteText("packs/0.9.0.json", "{}");
        // The list of 0.10.0 must win over that of 0.9.0, though it sorts before it as text. A
        // name that ends in ".new" must not count as a list.
        DataFiles.WriteText("packs/0.11.0.json.new", "{}");
        Reopen();
        Assert.True(Assets.Exists(Note) && Assets.Exists("events/old.json"));

        _host.Take("old", "content/events/old.json").Publish();
        _host.Asked.Clear();
        Refresh();
        // The new catalog names files that are already stored, so no file is asked for.
        Assert.Equal(["catalog"], _host.Asked);
        Reopen();
        Assert.Equal((true, false), (Assets.Exists(Note), Assets.Exists("events/old.json")));
    }

    [Fact]
    public void What_ships_or_is_here_under_another_label_is_not_fetched()
    {
        // After "party" is here, "shipped" lacks nothing and "sequel" only the 1 byte of
        // more.json. "changed" has a line break for a space: the same length but another hash, so
        // it counts in full. The equal files of "twins" count once.
        _host
            .Put("shipped", "content/events/shared.json", Assets.ReadText("events/shared.json"))
            .Put("changed", "art/ui/coin.svg", Svg.Replace("<svg ", "<svg\n"))
            .Put("sequel", "content/" + Note, "\"first\"")
            .Put("sequel", "content/events/shared.json", Assets.ReadText("events/shared.json"))
            .Put("sequel", "content/events/more.json", "1")
            .Put("twins", "content/events/one.json", "7")
            .Put("twins", "content/events/other.json", "7")
            .Publish();
        Refresh();
        Fetch();
        Assert.Equal(
            [0, 1, Svg.Length, 1],
            new[] { "shipped", "sequel", "changed", "twins" }.Select(label => Packs.GetMissingBytes(label))
        );
        Assert.True(_bench.RunUntilCompleted(Packs.Download(["sequel"])));
        Assert.True(Assets.Exists("events/more.json"));

        // The note also belongs to "sequel" and stays until that label goes too. The picture
        // belonged to "party" alone.
        Packs.RemoveLabel("party");
        Assert.True(Assets.Exists(Note));
        Assert.False(Sprite.Exists(Picture));
        Packs.RemoveLabel("sequel");
        Assert.False(Assets.Exists(Note));
    }

    [Theory]
    [InlineData("http://packs.example", false)]
    [InlineData("file:///tmp", false)]
    [InlineData("https://packs.example", true)]
    [InlineData("", false)]
    public void Only_a_safe_host_is_asked(string address, bool isTaken)
    {
        Packs.Open(address, GameBoot.PackFileReadersByFolder);
        Assert.Equal(isTaken, Packs.HasHost);
    }

    private bool Refresh() => _bench.RunUntilCompleted(Packs.UpdateCatalog());

    /// <summary>
    /// True also for a pack that came complete but was refused, so tests look for the note to see
    /// whether it is mounted.
    /// </summary>
    private bool Fetch() => _bench.RunUntilCompleted(Packs.Download(["party"]));

    /// <summary>
    /// A restart needs a new Open before packs can be used. The data folder and the host live on,
    /// so a difference afterwards comes from what was stored.
    /// </summary>
    private void Reopen()
    {
        _bench.RestartProcess();
        Open();
    }

    private void Open() => Packs.Open(_host.Address, GameBoot.PackFileReadersByFolder);
}

/*
 * Checks how labels break, size, translate and draw their texts. The first test asks the line
 * break rules directly, without a label. The others set up labels on a fresh screen and read back
 * their line count, size, text or links, or compare screenshots. Tests that depend on measured or
 * drawn letters are marked as needing fonts.
 */
namespace Tests.EngineTests;

public sealed class TextTests : EngineTest
{
    [Theory]
    [InlineData("プレゼントよ！|ごほうびはここに|届くの。|タップで|ボードへ。")]
    [InlineData("この言語で|ゲームを|再起動します。")]
    [InlineData("最初の|お客さまは|お買い物中")]
    [InlineData("引っ越しの|「ごほうび」|カード")]
    [InlineData("이건 |끌어서 |합쳐 |보세요!")]
    [InlineData("What |a comb! |A comb. |I say |no. |My mirror |too.")]
    [InlineData("あの人の|「タクシー」よ。|この花")]
    [InlineData("Elle |dit : |« Bientôt ! »")]
    [InlineData("Two – |or |three? |Well-|worn: |1 %")]
    [InlineData("Donne-moi |ta |garde-|robe |et |casse-la.")]
    [InlineData("Elige |bien, |¡o al |tuntún!")]
    [InlineData(" |No |way, |she |says. |No way.")]
    [InlineData("花の|色を|お花")]
    [InlineData("そのあの日は|春")]
    public void Lines_end_only_between_phrases(string text)
    {
        // The bars in the test data mark the expected breaks. They are removed here and put back
        // wherever a break is allowed, so a missing break and a surplus one both make the texts
        // differ.
        var letters = text.Replace("|", "").Select(letter => new Glyph { CodePoint = letter }).ToArray();
        // Index i stands for a break before letter i. In "What |a comb!" that is index 5, so the
        // space stays at the end of the first line. Index 0 is skipped, as no line could end
        // before it.
        var broken = string.Concat(
            letters.Select((letter, i) => (i > 0 && LineBreaks.CanBreak(letters, i) ? "|" : "") + (char)letter.CodePoint)
        );
        Assert.Equal(text, broken);
    }

    [Fact]
    [NeedsFonts]
    public void The_lines_of_a_text_are_even()
    {
        var label = new Node("Text", Probe.NewScreen()) { Size = new Vector2(600, 400) }.AddComponent<Label>();
        (label.FontSize, label.Wrap) = (50, true);
        label.Text = "Somebody is waiting at home for you";
        Assert.Equal(2, label.LineCount);
        // A first line filled up to the 600 of the node would leave a short second one. Even lines
        // keep the widest well below that.
        Assert.InRange(label.PreferredSize.X, 400, 500);
        // A space at the end of a line would push it out of the middle.
        var sizes = new[] { "Hut", "Hut ", "Hut <br>Hut" }.Select(text =>
        {
            label.Text = text;
            return label.PreferredSize.X;
        });
        // The query is lazy, so Max and Min each set and measure the three texts again.
        Assert.InRange(sizes.Max() - sizes.Min(), 0, 1);
    }

    [Theory]
    [NeedsFonts]
    [InlineData("アトリエのためにもなります", 36, 38)]
    [InlineData("Schaufensterpuppen", 25, 37)]
    public void A_Japanese_phrase_goes_on_in_the_next_line_before_it_grows_tiny_and_a_word_shrinks(string text, float least, float most)
    {
        var label = new Node("Text", Probe.NewScreen()) { Size = new Vector2(300, 400) }.AddComponent<Label>();
        (label.FontSize, label.Wrap, label.Text) = (50, true, text);
        // Both texts must shrink from 50 to fit the width of 300. The Japanese one can be split
        // over lines and so stays at 36 or more, while the single German word has no place to
        // break and may go down to 25.
        Assert.InRange(label.CurrentFontSize, least, most);
        Assert.False(label.IsTooLargeForNode);
    }

    [Fact]
    public void Texts_that_are_read_together_take_one_size_and_keep_it()
    {
        var screen = Probe.NewScreen();
        var labels = new[] { "Schaufensterpuppen", "Hut", "アトリエのためにもなります" }
            .Select(text =>
            {
                var label = new Node("Text", screen) { Size = new Vector2(300, 400) }.AddComponent<Label>();
                (label.FontSize, label.Wrap, label.Text) = (50, true, text);
                return label;
            })
            .ToList();

        // On its own, "Hut" would fit at 50, while the two long texts need less. The shared size
        // must therefore suit the most demanding label.
        Label.MatchFontSizes(labels);

        Assert.Single(labels.Select(label => label.CurrentFontSize).Distinct());
        Assert.All(labels, label => Assert.False(label.IsTooLargeForNode));

        // Once they are short, they may be large again.
        labels.ForEach(label => label.Text = "Hut");
        // Matching again has to start from the font size of 50 that was asked for. If it started
        // from the shared size, the labels could never grow back.
        Label.MatchFontSizes(labels);
        Assert.All(labels, label => Assert.Equal(50, label.CurrentFontSize));
    }

    /// <summary>What a language lacks is said in English, and what the game has set itself stays.</summary>
    [Fact]
    public void ATextFollowsTheChosenLanguage()
    {
        // German lacks the second key and neither language has the third, so the labels cover the
        // order of the search: the chosen language, then English, then the key itself.
        using var content = new ContentCopy("texts");
        content.Write("texts/en/hat.json", """{ "key_hat": "Hat", "key_new_hat": "New hat" }""");
        content.Write("texts/de/hat.json", """{ "key_hat": "Hut" }""");
        var screen = Probe.NewScreen();
        var labels = new[] { "key_hat", "key_new_hat", "key_no_hat", "key_hat" }
            .Select(key =>
            {
                var label = new Node("Text", screen).AddComponent<Label>();
                label.Key = key;
                return label;
            })
            .ToList();
        // This label has a key too, but a text set directly must win over it, even after the
        // language changes.
        labels[3].Text = "Maeve";
        Assert.Equal(["Hat", "New hat", "key_no_hat", "Maeve"], labels.Select(label => label.Text));
        LocalizedTexts.Language = "de";
        Bench.RunFrames();
        Assert.Equal(["Hut", "New hat", "key_no_hat", "Maeve"], labels.Select(label => label.Text));
    }

    /// <summary>As under the terms on the first screen: two of them in one sentence, which may break between them.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData(1400, 1)]
    [InlineData(420, 3)]
    public void ALinkIsWhereItsWordsStand(float width, int lines)
    {
        var node = new Node("Text", Probe.NewScreen()) { Size = new Vector2(width, 400) };
        var label = node.AddComponent<Label>();
        (label.FontSize, label.Wrap, label.Align) = (50, true, Align.TopLeft);
        label.Text = "Please read <link=terms>our terms</link> and <link=privacy>privacy</link> first";
        Assert.Equal(lines, label.LineCount);
        // The Y axis points up, so the top left corner combines the smallest X with the largest Y,
        // and going down the lines means subtracting from it.
        var (corner, line) = (node.Rect.Min.WithY(node.Rect.Max.Y), label.PreferredSize.Y / lines);
        List<string> found = [];
        // Probes the middle of each line from left to right, in reading order, and notes a result
        // only when it differs from the last one. "Please read" gives "-", "our terms" gives
        // "terms", "and" gives "-" again, and so on. The empty area below the text adds nothing
        // new.
        for (var y = line / 2; y < 400; y += line)
        for (var x = 2f; x < width; x += 4)
            if ((label.FindLinkAt(node.LocalToWorld(corner + new Vector2(x, -y))) ?? "-") is var link && link != found.LastOrDefault())
                found.Add(link);
        Assert.Equal("- terms - privacy -", string.Join(' ', found));
    }

    [Fact]
    [NeedsFonts]
    public void Each_tag_changes_the_look_of_its_words_and_of_no_others()
    {
        string[] texts =
        [
            "one word more",
            "one <b>word</b> more",
            "one <u>word</u> more",
            "one <color=#D42A6E>word</color> more",
            "one <gradient=#D42A6E,#3070F0>word</gradient> more",
            "one <size=50%>word</size> more",
            "one <size=60>word</size> more",
            "one <size=+60>word</size> more",
            "one<br>word more",
            "one <sprite=coin> more",
        ];
        var screen = Probe.NewScreen();
        var label = new Node("Text", screen) { Size = new Vector2(1000, 300) }.AddComponent<Label>();
        HashSet<string> seen = [];
        foreach (var text in texts)
        {
            label.Text = text;
            Bench.RunFrames();
            // Adding fails if the picture was seen before. A bold tag without effect, for example,
            // would repeat the picture of the plain first text.
            Assert.True(seen.Add(Convert.ToBase64String(Renderer.TakeScreenshot(0.5f))), text);
        }
        // The French have a narrow space before their exclamation mark, which the game's fonts have not.
        label.Text = "one word\u00A0!";
        Bench.RunFrames();
        // This picture is only a reference for the narrow space below, so the result of adding it
        // is not checked.
        seen.Add(Convert.ToBase64String(Renderer.TakeScreenshot(0.5f)));
        // The empty bold tag must leave the picture of the plain first text unchanged, and the
        // narrow space must look like the ordinary no-break space.
        foreach (var same in new[] { "one word <b></b>more", "one word\u202F!" })
        {
            label.Text = same;
            Bench.RunFrames();
            Assert.Contains(Convert.ToBase64String(Renderer.TakeScreenshot(0.5f)), seen);
        }
    }
}

/*
 * Checks which language the Localizer picks at a start and which text it then finds for a key.
 * Each test gets its own content folder and headless game; it writes the saved languages or text
 * files first and then calls Initialize, which is when they take effect. Later tests cover
 * placeholders, texts sent by a server, and the order in which the tables of events and seasons
 * are searched before the common texts.
 */
namespace Tests.LocalizationTests;

public sealed class LocalizerTests : IDisposable
{
    private readonly ContentFolderCopy _content = new();
    private readonly HeadlessGame _game = new();

    public LocalizerTests()
    {
        // The same key differs in English and French, so the returned text itself shows which
        // language was loaded.
        _content.WriteFile("texts/en/test.json", """{ "hello": "Hello {0}" }""");
        _content.WriteFile("texts/fr/test.json", """{ "hello": "Salut {0}" }""");
    }

    public void Dispose()
    {
        // The game goes first, while the content folder it was created with still exists.
        _game.Dispose();
        _content.Dispose();
    }

    /// <summary>
    /// An empty code counts as not chosen, so each row leaves out one more source and the next in
    /// line decides.
    /// </summary>
    [Theory]
    [InlineData("ja", "ko", "fr", "ja")]
    [InlineData("", "ko", "fr", "ko")]
    [InlineData("", "", "fr", "fr")]
    public void TheTestersLanguageIsUsedFirstThenThePlayersChoiceThenTheDevicesLanguage(
        string testerLanguage,
        string chosenLanguage,
        string deviceLanguage,
        string expected
    ) => Assert.Equal(expected, GetLanguageAtStart(testerLanguage, chosenLanguage, deviceLanguage));

    [Fact]
    public void EnglishIsUsedIfTheGameDoesNotSupportTheDeviceLanguage() =>
        Assert.Equal("en", GetLanguageAtStart(testerLanguage: "", chosenLanguage: "", deviceLanguage: "xx"));

    /// <summary>
    /// The saved value looks like a path that would lead to the English folder. It is no language
    /// code, so the device's German is used and not English.
    /// </summary>
    [Fact]
    public void AnInvalidSavedLanguageCodeIsIgnored() =>
        Assert.Equal("de", GetLanguageAtStart(testerLanguage: "", chosenLanguage: "../en", deviceLanguage: "de"));

    /// <summary>
    /// All three sources are set before Initialize, since that call makes the choice. Each is
    /// overwritten every time, so nothing from an earlier call can take part.
    /// </summary>
    private static string GetLanguageAtStart(string testerLanguage, string chosenLanguage, string deviceLanguage)
    {
        KeyValueStore.SetString("tavrel_custom_language", testerLanguage);
        KeyValueStore.SetString("selected_language", chosenLanguage);
        Device.Language = deviceLanguage;
        Localizer.Instance.Initialize();
        return Localizer.Instance.GetCurrentLanguageCode();
    }

    [Fact]
    public void AChosenLanguageIsUsedFromTheNextStartOn()
    {
        Localizer.Instance.Initialize();
        Localizer.Instance.SelectLanguage("fr");
        // The texts stay English until the restart.
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));

        // Only a new start reads the saved choice, so the same key now gives the French text.
        _game.SimulateProcessRestart();
        Localizer.Instance.Initialize();
        Assert.Equal("Salut Ada", Localizer.GetText("hello", "Ada"));
    }

    /// <summary>
    /// Without a new process, texts already in memory have to be replaced by Initialize. Going to
    /// French and back to English shows that neither language's texts linger.
    /// </summary>
    [Fact]
    public void AChosenLanguageIsUsedAfterARestartWithinTheSameProcess()
    {
        Localizer.Instance.Initialize();
        SelectLanguageAndRestartWithinProcess("fr");
        Assert.Equal("Salut Ada", Localizer.GetText("hello", "Ada"));
        SelectLanguageAndRestartWithinProcess("en");
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));
    }

    /// <summary>
    /// SelectLanguage saves the choice and Initialize applies it; without the second call the old
    /// texts would stay.
    /// </summary>
    private static void SelectLanguageAndRestartWithinProcess(string language)
    {
        Localizer.Instance.SelectLanguage(language);
        Localizer.Instance.Initialize();
    }

    [Fact]
    public void NumberedPlaceholdersAreReplaced()
    {
        // Replaces the file from the constructor, and has to happen before Initialize. The
        // placeholders stand in reverse order, so the result shows that the number counts and not
        // the position.
        _content.WriteFile("texts/en/test.json", """{ "both": "{1} and {0}" }""");
        Localizer.Instance.Initialize();
        Assert.Equal("b and a", Localizer.GetText("both", new[] { "a", "b" }));
    }

    [Fact]
    public void ANumberInATextHasASeparatorBetweenThousandsAndHundreds()
    {
        Localizer.Instance.Initialize();
        // The number is passed as an int and not as text, so the separator comes from the
        // formatting.
        Assert.Equal("Hello 1,234", Localizer.GetText("hello", 1234));
    }

    [Theory]
    [InlineData(1, "Gem")]
    [InlineData(2, "Gems")]
    public void TheNameOfACurrencyIsSingularForASinglePiece(int amount, string name)
    {
        Localizer.Instance.Initialize();
        Assert.Equal(name, RewardEntry.CreateForCurrency((int)CollectableType.Gem, amount).Name);
    }

    [Fact]
    public void APlaceholderWithoutAValueIsShownUnchanged()
    {
        // There is a value for {0} alone, so {1} stays readable in the text and no exception is
        // thrown.
        _content.WriteFile("texts/en/test.json", """{ "both": "{1} and {0}" }""");
        Localizer.Instance.Initialize();
        Assert.Equal("{1} and a", Localizer.GetText("both", new[] { "a" }));
    }

    [Fact]
    public void NamedPlaceholdersAreReplaced()
    {
        _content.WriteFile("texts/en/test.json", """{ "named": "{Count} left" }""");
        Localizer.Instance.Initialize();
        // The name in braces is looked up among the properties of the object passed.
        Assert.Equal("3 left", Localizer.GetText("named", new { Count = 3 }));
    }

    [Fact]
    public void ATextFromTheServerIsShownInAnotherLanguageIfItIsEmptyInTheCurrentOne()
    {
        const string CurrentLanguage = "en";
        Localizer.Instance.Initialize();
        // Makes sure of the premise: in any other language the two checks below would prove
        // something else. An empty French text doesn't matter while English has one, but an empty
        // English text gives way to the German.
        Assert.Equal(CurrentLanguage, Localizer.Instance.GetCurrentLanguageCode());
        Assert.Equal("Sale", new ConfigTextInAllLanguages { en = "Sale", fr = "" }.GetTextInCurrentLanguage());
        Assert.Equal("Angebot", new ConfigTextInAllLanguages { en = "", de = "Angebot" }.GetTextInCurrentLanguage());
    }

    [Fact]
    public void ATextFromTheServerCanBeInAnyLanguageOfTheGame()
    {
        Localizer.Instance.Initialize();
        // Builds the JSON from the list of languages itself. A language that is added to the list
        // but can't be read into ConfigTextInAllLanguages therefore fails the test.
        var text = JsonUtils.Deserialize<ConfigTextInAllLanguages>(
            JsonUtils.TrySerialize(Localizer.LanguageCodes.ToDictionary(language => language, language => $"in {language}"))
        )!;
        foreach (var language in Localizer.LanguageCodes)
        {
            Localizer.Instance.SelectLanguage(language);
            Localizer.Instance.Initialize();
            Assert.Equal($"in {language}", text.GetTextInCurrentLanguage());
        }
    }

    [Fact]
    public void ATextFromTheServerThatIsOnlyInEnglishIsShownInEachLanguage()
    {
        Localizer.Instance.Initialize();
        foreach (var language in Localizer.LanguageCodes)
        {
            Localizer.Instance.SelectLanguage(language);
            Localizer.Instance.Initialize();
            Assert.Equal("in English", new ConfigTextInAllLanguages { en = "in English" }.GetTextInCurrentLanguage());
        }
    }

    [Fact]
    public void AChosenLanguageStaysWhenTheDevicesLanguageChangesLater()
    {
        const string ChosenLanguage = "ko",
            LaterDeviceLanguage = "fr";
        // Korean is already in use through the device when it is chosen. If the choice weren't
        // saved for that reason, the device's later French would win after the restart.
        Device.Language = ChosenLanguage;
        Localizer.Instance.Initialize();
        // Choosing the language that is already in use must be saved, too.
        Localizer.Instance.SelectLanguage(ChosenLanguage);
        _game.SimulateProcessRestart();
        Device.Language = LaterDeviceLanguage;
        Localizer.Instance.Initialize();
        Assert.Equal(ChosenLanguage, Localizer.Instance.GetCurrentLanguageCode());
    }

    [Fact]
    public void AnUnknownLanguageDoesNotReplaceTheChosenOne()
    {
        Localizer.Instance.Initialize();
        // The valid choice comes first, so the test can tell whether the unknown code was ignored
        // or has erased it.
        Localizer.Instance.SelectLanguage("ko");
        const string UnknownLanguage = "xx";
        Localizer.Instance.SelectLanguage(UnknownLanguage);
        _game.SimulateProcessRestart();
        Localizer.Instance.Initialize();
        Assert.Equal("ko", Localizer.Instance.GetCurrentLanguageCode());
    }

    [Fact]
    public void TheLanguageThatAPlayerOrTesterChoseLastIsUsed()
    {
        // At a start the tester's language normally goes before the player's. For French to win
        // here, choosing it has to set the tester's language aside; setting that anew brings it
        // back to the front.
        SetTesterLanguage("ja");
        Assert.Equal("ja", LocalizedTexts.CurrentLanguage);
        SelectLanguageAndRestartWithinProcess("fr");
        Assert.Equal("fr", LocalizedTexts.CurrentLanguage);
        SetTesterLanguage("ko");
        Assert.Equal("ko", LocalizedTexts.CurrentLanguage);
    }

    [Fact]
    public void AnUnknownLanguageDoesNotReplaceTheTestersLanguage()
    {
        // An unknown code must not set the tester's language aside either, as a valid choice
        // would.
        SetTesterLanguage("ja");
        SelectLanguageAndRestartWithinProcess("unknown");
        Assert.Equal("ja", LocalizedTexts.CurrentLanguage);
    }

    private static void SetTesterLanguage(string language)
    {
        KeyValueStore.SetString(Localizer.TesterLanguageStoreKey, language);
        Localizer.Instance.Initialize();
    }

    /// <summary>Names of item sets can have a variant, whose key ends in "_B".</summary>
    [Theory]
    [InlineData(true, "Variant name")]
    [InlineData(false, "Makeup")]
    public void TheVariantNameOfAnItemSetIsUsedOnlyIfTheGameAndTheSetUseVariants(bool doesGameUseVariants, string expectedName)
    {
        // The makeup set is told to use its variant and has one. The hair set has a variant text
        // but isn't told to use it, so it keeps its common name whatever the game's setting.
        const string Makeup = "key_itemsetid11",
            HairThings = "key_itemsetid12",
            EyePencil = "key_item_11_1";
        _content.WriteFile("texts/en/test.json", $$"""{ "{{Makeup}}_B": "Variant name", "{{HairThings}}_B": "Unused name" }""");
        // The test doesn't call Initialize itself, so the text file has to be in place before this
        // game starts.
        using var game = new HeadlessGame().Start();
        CurrentGame.Balance.ItemSetsConfigOfMainBoard.UseVariantItemDictionary = doesGameUseVariants;
        CurrentGame.MainBoardData.GetItemSet(ItemSetIDs.MakeUp)!.UseVariantLocalization = true;

        Assert.Equal(expectedName, Localizer.GetText(Makeup));
        Assert.Equal("Hair and Hats", Localizer.GetText(HairThings));
        // The eye pencil has no variant name.
        Assert.Equal("Eye Pencil", Localizer.GetText(EyePencil));
    }

    [Fact]
    public void ABoardEventCanReplaceACommonText()
    {
        const int BoardEventId = 7;
        _content.WriteFile("texts/en/test.json", $$"""{ "hello": "Hello", "Feature_{{BoardEventId}}/hello": "Ahoy" }""");
        Localizer.Instance.Initialize();
        // The key with the prefix "Feature_7/" goes before the plain "hello" in the same file.
        Assert.Equal("Ahoy", Localizer.Instance.GetLocalizedStringFromBoardWeekTable(BoardEventId, "hello"));
    }

    [Fact]
    public void ATextWithAnUnknownKeyIsEmpty()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("", Localizer.GetText("absent"));
    }

    [Fact]
    public void TextsOfARecurringEventComeFromItsThemeThenItsIdThenTheCommonTexts()
    {
        // "hello" stands in three tables, "bye" in two and "thanks" only among the common texts,
        // so each key shows one step of the search.
        _content.WriteFile(
            "texts/en/test.json",
            """
            {
              "hello": "common hello", "bye": "common bye", "thanks": "common thanks",
              "RecurringEvent7Strings/hello": "hello of event 7", "RecurringEvent7Strings/bye": "bye of event 7",
              "AutumnStrings/hello": "hello in autumn"
            }
            """
        );
        Localizer.Instance.Initialize();
        // The root has to exist before the event can be started through GameRoot.Instance. Until
        // then the theme's table is skipped, even though its text is in the file.
        new Node("Master").AddComponent<GameRoot>().Enabled = false;
        // The game knows the theme "Autumn" only while the event runs.
        Assert.Equal("hello of event 7", GetEventText("hello"));

        // The id has to be the 7 that GetEventText asks for, as it ties the running handler to the
        // event.
        GameRoot.Instance.FeatureManager.StartHandler(new AutumnEvent { ID = 7 });
        Assert.Equal("hello in autumn", GetEventText("hello"));
        Assert.Equal("bye of event 7", GetEventText("bye"));
        Assert.Equal("common thanks", GetEventText("thanks"));

        static string GetEventText(string key) => Localizer.Instance.GetLocalizedStringFromRecurringEventTable(7, key);
    }

    [Fact]
    public void TextsOfASeasonComeFromItsThemeThenItsIdThenTheCommonTexts()
    {
        _content.WriteFile(
            "texts/en/test.json",
            """
            {
              "hello": "common hello", "bye": "common bye", "thanks": "common thanks",
              "SeasonPass7Strings/hello": "hello of season 7", "SeasonPass7Strings/bye": "bye of season 7",
              "AutumnStrings/hello": "hello in autumn"
            }
            """
        );
        Localizer.Instance.Initialize();
        // A season is given its theme's table when it is created, so unlike the recurring event it
        // needs no running handler to find the autumn text.
        var season = new Season(new() { ID = 7 }, new() { LocalizationTableName = "AutumnStrings" }, new());
        Assert.Equal("hello in autumn", season.GetSeasonText("hello"));
        Assert.Equal("bye of season 7", season.GetSeasonText("bye"));
        Assert.Equal("common thanks", season.GetSeasonText("thanks"));
    }

    /// <summary>
    /// Adds nothing to the test handler but the name of the theme's table, which the Localizer then
    /// searches first.
    /// </summary>
    private sealed class AutumnEvent : ModelTests.TestFeatureHandler, IFeatureWithTextTable
    {
        public string TextTableNameInContentPack => "AutumnStrings";
    }
}

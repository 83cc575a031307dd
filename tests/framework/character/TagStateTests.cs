namespace Norvane.Tests;

public class TagStateTests : Workshop
{
    static readonly ContentFile tags =
        ContentFile.FromText("tags.json", """{ "list": "GenericKey", "assets": ["Calm", "Busy", "Stamina"] }""");
    const string stamina =
        """{ "type": "NumericAttributeListManifest", "attributeList": [{ "Key": "Stamina", "current": 0, "max": 10, "base": 10 }] }, """;

    [Theory]
    [InlineData(""" "TarvosOnEnterAddTagsToMain", "tags": ["Calm", "Busy"] """, "Busy Calm", "")]
    [InlineData(""" "TarvosOnEnterAddTagsToMain", "tags": ["Busy"], "removeOnExit": false """, "Busy Calm", "Busy Calm")]
    [InlineData(""" "TarvosOnEnterRemoveTagsToMain", "tags": ["Calm", "Busy"] """, "", "Busy Calm")]
    [InlineData(""" "TarvosOnEnterRemoveTagsToMain", "tags": ["Calm"], "addOnExit": false """, "", "")]
    [InlineData(""" "ApplyTagsToContextActorWhileRunning", "appliedTags": ["Calm", "Busy"] """, "Busy Calm", "")]
    [InlineData(""" "ApplyTagsToContextActorWhileRunning", "appliedTags": ["Busy"], "doNotRemoveOnExit": true """, "Busy Calm",
        "Busy Calm")]
    public void Tags_change_with_a_state(string state, string during, string after)
    {
        var boss = Boss($$"""{ "type": {{state}} }""", others: tags);
        boss.AddTag("Calm");
        boss.BeginIfNot();
        Assert.Equal(during, Tags(boss));
        boss.StopIfNot();
        Assert.Equal(after, Tags(boss));
    }

    [Fact]
    public void A_user_is_tagged_until_the_actor_ends()
    {
        var boss = Boss("""{ "type": "ApplyTagsToUserActorWhileRunning", "appliedTags": ["Busy"] }""", others: tags);
        var user = new SceneObject("User").AddComponent<StatelessActor>();
        boss.UserActor = user;
        boss.BeginIfNot();
        Assert.Equal("Busy", Tags(user));
        boss.CheckoutFinished("Done");
        Assert.Equal("", Tags(user));
    }

    [Fact]
    public void A_tag_shows_that_an_attribute_is_left()
    {
        var boss = Boss(
            """{ "type": "TarvosAddTagWhenAttributeNotMinimumState", "attribute": "Stamina", "tags": ["Busy"], "removeOnExit": true }""",
            components: stamina, others: tags);
        var attribute = boss.GetDataSet<NumericAttributeDataSet>("Stamina");
        boss.BeginIfNot();
        Assert.Equal("", Tags(boss));
        attribute.Current = 5;
        Assert.Equal("Busy", Tags(boss));
        attribute.Current = 0;
        Assert.Equal("", Tags(boss));
        attribute.Current = 5;
        boss.StopIfNot();
        Assert.Equal("", Tags(boss));
    }

    [Fact]
    public void A_controller_looks_where_its_character_does()
    {
        var boss = Boss("""{ "type": "TarvosCharacterAssignmentOperations", "characterKey": "Worker" }""");
        var character = new SceneObject("Character").AddComponent<StatelessActor>();
        character.transform.LocalScale = new(3);
        character.SetDataSet(new RelationDataSet());
        boss.BeginIfNot();
        var relations = boss.GetDataSet<RelationDataSet>();
        relations.TryAddRelation(Relation("Chief"), character);
        Assert.Same(boss.transform, boss.GetLookTransform());
        relations.TryAddRelation(Relation("Worker"), character);
        Assert.Equal((character.transform, character.transform, Vector3.One),
            (boss.GetLookTransform(), boss.GetFacingTransform(), character.transform.LocalScale));
    }

    static string Tags(IActor actor) => string.Join(' ', actor.Tags.Order());
}

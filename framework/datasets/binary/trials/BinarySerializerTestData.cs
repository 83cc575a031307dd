namespace Norvane;

// What the serializer page saves. The initial values are what it should load again.

[Serializable]
public class SimpleClass
{
    public string name = "TestName";
    public int score = 100;
    public float health = 75.5f;
    public DateTime dateTime;
    float _testPrivateField = 123.45f;
    [Authored] int _serializedPrivateField = 999;

    /// <summary>Not saved, since its field is private and not authored.</summary>
    public float TestPrivateField { get => _testPrivateField; set => _testPrivateField = value; }
    public int SerializedPrivateField { get => _serializedPrivateField; set => _serializedPrivateField = value; }
}

[Serializable]
public class ComplexClass
{
    public string playerName = "Player1";
    public Vector3 position = new(1, 2, 3);
    public Quaternion rotation = Quaternion.Identity;
    public Color color = new(1, 0, 0);
    public List<int> inventoryIds = [1, 2, 3, 4, 5];
    public Dictionary<string, int> stats = new() { ["strength"] = 10, ["agility"] = 15, ["wisdom"] = 8 };

    /// <summary>Listeners are not saved.</summary>
    public event Action? OnScoreChanged;

    public void ChangeScore() => OnScoreChanged?.Invoke();
}

[Serializable]
public class NestedClass
{
    public string id = "nested001";
    public SimpleClass? simpleData = new();
    public List<SimpleClass> simpleDataList = [new() { name = "Item1", score = 10 }, new() { name = "Item2", score = 20 }];
}

[Serializable]
public record struct SimpleStruct(int x, int y, string label)
{
    public int x = x, y = y;
    public string label = label;
}

[Serializable]
public class ClassWithEnums
{
    public enum GameState { Menu = 0, Playing = 1, Paused = 2, GameOver = 3 }

    public GameState currentState = GameState.Playing;
    public List<GameState> stateHistory = [GameState.Menu, GameState.Playing];
}

[Serializable]
public class ClassWithArrays
{
    public int[] scores = [100, 200, 300];
    public string[] names = ["Ann", "Bob", "Pebble"];
    public Vector3[] waypoints = [Vector3.Zero, Vector3.One, Vector3.UnitY];
}

/// <summary>A data set for trying out the serializer.</summary>
[Serializable]
public class BinarySerializerTestedDataset : DataSet
{
    public int IntValue;
    public float FloatValue;
    public string StringValue = "";
    public bool BoolValue;
    public Dictionary<string, DateTime> StringDateTimeDict = [];
}

/// <summary>Has been renamed, and must still load what was saved with its old name.</summary>
[Serializable, BinarySerializerMovedFrom("Norvane.BinarySerializer.BinarySerializerMovedFromTestingData")]
public class BinarySerializerMovedFromTestingData2
{
    public int intValue;
    public float floatValue;
    public string stringValue = "";
}
